import { quickContactsOf, QuickContactsReply, tabsOf } from './quick-contacts';

const frequent = { show_frequent: true };
const staff = { can_message_employees: true, can_message_parents: true };
const someone = [{ role: 'student', profile: { full_name: 'Ada' } }];

it.each<[string, QuickContactsReply, string, string | undefined]>([
  [
    'frequent contacts first',
    { message_permissions: { ...frequent, ...staff }, recipients: someone, admin: [] },
    'recent employees parents',
    'recent',
  ],
  [
    'no frequent contacts where there are none and nobody to help',
    { message_permissions: { ...frequent, ...staff }, recipients: [], admin: [] },
    'employees parents',
    'employees',
  ],
  [
    'the same where the school writes empty lists as null',
    { message_permissions: { ...frequent, ...staff }, recipients: null, admin: null },
    'employees parents',
    'employees',
  ],
  [
    'the same where the school leaves empty lists out',
    { message_permissions: { ...frequent, ...staff } },
    'employees parents',
    'employees',
  ],
  [
    'the administrator among the frequent contacts',
    { message_permissions: { ...frequent, ...staff }, recipients: [], admin: someone },
    'recent employees parents',
    'recent',
  ],
  [
    'the first of those that are there',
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
    'no teachers beside classmates when there are none',
    { message_permissions: frequent, recipients: { students: someone, teachers: [] } },
    'recent students_contacts',
    'recent',
  ],
  [
    'the teachers’ tab alone, though empty',
    { recipients: { teachers: [] } },
    'teachers_contacts',
    'teachers_contacts',
  ],
  [
    'classmates last when nobody is frequent',
    {
      message_permissions: { ...frequent, ...staff },
      recipients: { frequent: [], students: someone },
      admin: [],
    },
    'employees parents students_contacts',
    'employees',
  ],
  ['no tab to who may write to nobody', { recipients: someone, admin: someone }, '', undefined],
  ['nothing of a reply without anything', {}, '', undefined],
])('shows %s', (_what, reply, tabs, first) => {
  const shown = tabsOf(quickContactsOf(reply));
  expect([shown.tabs.join(' '), shown.first]).toEqual([tabs, first]);
});
