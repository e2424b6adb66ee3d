import { GroupedRecipients, MessagePermissions, RecipientList, RecipientType } from '../models';

export interface QuickContactsReply {
  message_permissions?: object | null;
  admin?: object[] | null;
  /** A list of contacts, or a record with several such lists. */
  recipients?: object | object[] | null;
}

/** The people that the user can choose without a search. */
export interface QuickContacts {
  messagePermissions: MessagePermissions;
  /** The administrators that the user can ask for help. */
  admin?: RecipientList[];
  frequent?: RecipientList[] | null;
  students?: RecipientList[] | null;
  teachers?: RecipientList[] | null;
}

const contactsIn = (list: object[]) => list.map((contact) => new RecipientList(contact));

export function quickContactsOf(reply: QuickContactsReply): QuickContacts {
  const { message_permissions, admin, recipients } = reply;
  const contacts = recipients ?? [];
  return {
    ...(Array.isArray(contacts)
      ? { frequent: contactsIn(contacts as object[]) }
      : new GroupedRecipients(contacts)),
    messagePermissions: new MessagePermissions(message_permissions ?? {}),
    admin: admin === undefined ? undefined : contactsIn(admin ?? []),
  };
}

export type ContactsTab = 'recent' | RecipientType | 'students_contacts' | 'teachers_contacts';

const enabledTabs = <Tab>(tabs: (Tab | false | null | undefined)[]) =>
  tabs.filter((tab) => !!tab) as Tab[];

/** The tabs for the user, and the tab that opens first. */
export function tabsOf(contacts: QuickContacts): { tabs: ContactsTab[]; first?: ContactsTab } {
  const { messagePermissions: permissions, admin, frequent, students, teachers } = contacts;
  const hasNoContacts = frequent?.length === 0 && !admin?.length;
  const recentTab = enabledTabs<ContactsTab>([
    permissions.showFrequent && !hasNoContacts && 'recent',
  ]);
  const audienceTabs = enabledTabs<ContactsTab>([
    permissions.canMessageEmployees && RecipientType.Employees,
    permissions.canMessageStudents && RecipientType.Students,
    permissions.canMessageParents && RecipientType.Parents,
  ]);
  const contactTabs = enabledTabs<ContactsTab>([
    students && 'students_contacts',
    // If the server sends no list of classmates, the tab of the teachers shows even without teachers.
    (students ? teachers?.length : teachers) ? 'teachers_contacts' : false,
  ]);
  const [first] = [
    ...recentTab,
    ...(hasNoContacts ? [...audienceTabs, ...contactTabs] : [...contactTabs, ...audienceTabs]),
  ];
  return { tabs: [...recentTab, ...audienceTabs, ...contactTabs], first };
}

export const mayMessageAnybody = ({ messagePermissions: permissions }: QuickContacts): boolean =>
  !!(
    permissions.canMessageEmployees ||
    permissions.canMessageStudents ||
    permissions.canMessageParents
  );
