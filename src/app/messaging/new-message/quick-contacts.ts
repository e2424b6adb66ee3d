import { GroupedRecipients, MessagePermissions, RecipientList, RecipientType } from '../models';

export interface QuickContactsReply {
  message_permissions?: object | null;
  admin?: object[] | null;
  /** A list, or groups of such lists. */
  recipients?: object | object[] | null;
}

/** Whom the user can write to without a search. */
export interface QuickContacts {
  messagePermissions: MessagePermissions;
  /** Who can be asked for help. */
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

const present = <Tab>(tabs: (Tab | false | null | undefined)[]) =>
  tabs.filter((tab) => !!tab) as Tab[];

/** The tabs that a user gets, and the one that opens. */
export function tabsOf(contacts: QuickContacts): { tabs: ContactsTab[]; first?: ContactsTab } {
  const { messagePermissions: may, admin, frequent, students, teachers } = contacts;
  const isEmpty = frequent?.length === 0 && !admin?.length;
  const recent = present<ContactsTab>([may.showFrequent && !isEmpty && 'recent']);
  const choosers = present<ContactsTab>([
    may.canMessageEmployees && RecipientType.Employees,
    may.canMessageStudents && RecipientType.Students,
    may.canMessageParents && RecipientType.Parents,
  ]);
  const groups = present<ContactsTab>([
    students && 'students_contacts',
    // Without classmates, the teachers' tab stands also where there are none.
    (students ? teachers?.length : teachers) ? 'teachers_contacts' : false,
  ]);
  const [first] = [...recent, ...(isEmpty ? [...choosers, ...groups] : [...groups, ...choosers])];
  return { tabs: [...recent, ...choosers, ...groups], first };
}

export const mayMessageAnybody = ({ messagePermissions: may }: QuickContacts): boolean =>
  !!(may.canMessageEmployees || may.canMessageStudents || may.canMessageParents);
