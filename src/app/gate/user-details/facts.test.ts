/*
 * Runs `factsOf` on small records, one case per rule, and compares each result as strings of the
 * form `label: line, line`. A label without an entry in `texts` appears as its field name, because
 * `translate` returns the fallback.
 */
import { GateKind, GateRecord } from '../gate';
import { factsOf } from './facts';

/**
 * The Arabic text differs from the value `Visitor` on purpose of the check: an untranslated value
 * would make that case fail.
 */
const texts: Record<string, string> = {
  'user_details.batch': 'Batch',
  'user_details.department': 'Department',
  'status.pending': 'Pending',
  'gate_management.visitor': 'زائر',
};
const translate = (key: string, fallback: string) => texts[key] ?? fallback;

// In the last case, the value 0 finds the option `River` and stays, while 7 has no option and
// drops out like the empty list. `t` becomes a word only for a check box, so `Seal` keeps it.
it.each<[string, GateKind, object, string[]]>([
  [
    'leaves out values that are empty, 0 or false',
    'gatePass',
    { date: '1 May', time_in: '', allowed_time: 0, two_way: false, reason: 'Dentist' },
    ['date: 1 May', 'reason: Dentist'],
  ],
  [
    'labels the group "Department" unless the user type is exactly "Student"',
    'userEntry',
    { user_type: 'student', batch_or_department: 'Science' },
    ['userType: student', 'Department: Science'],
  ],
  [
    'translates the type of the visitor',
    'userVisit',
    { visitor_type: 'Visitor' },
    ['visitorType: زائر'],
  ],
  ['shows a status without a text unchanged', 'userVisit', { status: 'lost' }, ['status: lost']],
  [
    'leaves out the default photo',
    'userVisit',
    { visitor_photo_url: '/default.png', visitor_photo_file_name: 'a.jpg', status: 'pending' },
    ['status: Pending'],
  ],
  [
    "formats the school's additional fields by their type",
    'userVisit',
    {
      additional_details: [
        { label: 'Gate', type: 'select', value: 0, options: { 0: 'River' } },
        { label: 'Lost', type: 'select', value: 7, options: { 0: 'River' } },
        { label: 'Badge', type: 'check_box', value: 'f' },
        { label: 'Things', type: 'check_box', value: ['Bag', 'Laptop'] },
        { label: 'None', type: 'check_box', value: [] },
        { label: 'Seal', type: 'text', value: 't' },
      ],
    },
    ['Gate: River', 'Badge: False', 'Things: Bag, Laptop', 'Seal: t'],
  ],
])('%s', (_, kind, record, expected) => {
  const facts = factsOf(kind, new GateRecord(record), translate);
  // Compares the whole list, so a surplus fact or a changed order fails too.
  expect(facts.map(({ label, lines }) => `${label}: ${lines.join(', ')}`)).toEqual(expected);
});
