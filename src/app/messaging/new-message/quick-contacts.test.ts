/*
 * Checks which tabs a reply of the server leads to, and which of them opens first. Each row goes
 * through both steps, `quickContactsOf` and then `tabsOf`, so the cases also cover how null,
 * missing and grouped lists are read. The rows differ in the permissions, the contacts and the
 * administrators.
 */
import { quickContactsOf, QuickContactsReply, tabsOf } from './quick-contacts';

/**
 * The permissions have the server's field names, and `tabsOf` reads them in camel case, so these
 * cases depend on the conversion in the model too.
 */
const frequent = { show_frequent: true };
/**
 * There is no permission for students, so the tab 'students' never appears in the expected
 * results.
 */
const staff = { can_message_employees: true, can_message_parents: true };
const someone = [{ role: 'student', profile: { full_name: 'Ada' } }];

// The columns are the name of the case, the reply, the tabs in their order, and the first tab.
it.each<[string, QuickContactsReply, string, string | undefined]>([
  [
    'the frequent contacts first',
    { message_permissions: { ...frequent, ...staff }, recipients: someone, admin: [] },
    'recent employees parents',
    'recent',
  ],
  [
    'no frequent contacts if there are neither contacts nor administrators',
    { message_permissions: { ...frequent, ...staff }, recipients: [], admin: [] },
    'employees parents',
    'employees',
  ],
  [
    'the same tabs if the empty lists are null',
    { message_permissions: { ...frequent, ...staff }, recipients: null, admin: null },
    'employees parents',
    'employees',
  ],
  [
    'the same tabs if the empty lists are missing',
    { message_permissions: { ...frequent, ...staff } },
    'employees parents',
    'employees',
  ],
  [
    'the frequent contacts if there is only an administrator',
    { message_permissions: { ...frequent, ...staff }, recipients: [], admin: someone },
    'recent employees parents',
    'recent',
  ],
  [
    'no frequent contacts without the permission',
    { message_permissions: staff, recipients: someone },
    'employees parents',
    'employees',
  ],
  [
    'classmates and teachers',
    { recipients: { students: [], teachers: someone } },
    'students_contacts teachers_contacts',
    'students_contacts',
  ],
  [
    'no teachers if there are classmates but no teachers',
    { message_permissions: frequent, recipients: { students: someone, teachers: [] } },
    'recent students_contacts',
    'recent',
  ],
  [
    'the teachers, although there are none, if there is no list of classmates',
    { recipients: { teachers: [] } },
    'teachers_contacts',
    'teachers_contacts',
  ],
  [
    'the employees before the classmates if there are no frequent contacts',
    {
      message_permissions: { ...frequent, ...staff },
      recipients: { frequent: [], students: someone },
      admin: [],
    },
    'employees parents students_contacts',
    'employees',
  ],
  [
    'no tabs to a user who may write to nobody',
    { recipients: someone, admin: someone },
    '',
    undefined,
  ],
  ['no tabs for an empty reply', {}, '', undefined],
])('shows %s', (_, reply, tabs, first) => {
  // The first tab needn't be the leftmost one. In general the contact tabs come before the
  // audience tabs in this choice, but if `frequent` and `admin` are both empty, the audience tabs
  // come first. In the row about employees before classmates, there is one classmate, yet
  // 'employees' opens.
  const shown = tabsOf(quickContactsOf(reply));
  // The joined text checks the order of the tabs as well as their presence. Without tabs it is '',
  // and the first tab is undefined.
  expect([shown.tabs.join(' '), shown.first]).toEqual([tabs, first]);
});
