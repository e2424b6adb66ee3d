import { bodyOf, EntryType, faultOf, fieldsOf, GateFormField, rowOf } from './fields';
import { integerOf, rowKind } from './rows';

const text = { type: 'text' };

it.each([
  [
    'asks for the person of a pass after the field "two_way"',
    fieldsOf('gatePass', 'student', 'firstTab', { a: text, two_way: text, b: text }),
    'a two_way batch name permitted_by_id b permission_by',
  ],
  [
    'starts a pass with the person if there is no field "two_way"',
    fieldsOf('gatePass', 'employee', 'secondTab', { a: text }),
    'name batch permitted_by_id a permission_by',
  ],
  [
    "asks for the parent after the student, and keeps the order of the school's additional fields",
    fieldsOf('userVisit', 'parent', 'firstTab', {
      a: text,
      additional_details: {
        items: [
          { ...text, gate_keeping_addl_field_id: 15 },
          { ...text, gate_keeping_addl_field_id: 12 },
        ],
      },
      b: text,
    }),
    'batch name parent a 15 12 b',
  ],
])('%s', (_, fields, expected) => {
  expect(fields.map(({ key }) => key).join(' ')).toBe(expected);
});

const BLANK = 'presence';
const SELECT = 'select';
it.each<[GateFormField, unknown, EntryType, string | undefined]>([
  [{ type: 'text', optional: false, min: 3 }, 'ab', 'student', 'min_length'],
  [{ type: 'text', optional: false, max: 3 }, 'abcd', 'student', 'max_length'],
  [{ type: 'text', optional: false, min: 3 }, '   ', 'student', BLANK],
  [{ type: 'text', optional: true, min: 3 }, 'ab', 'student', undefined],
  [{ type: 'integer', optional: false, min: 5 }, '12', 'student', undefined],
  [{ type: 'integer', optional: true }, '-12', 'student', 'digits'],
  [{ type: 'integer', optional: true }, '٤٢', 'student', undefined],
  [{ type: 'check_box', optional: false }, false, 'student', SELECT],
  [{ type: 'check_box', optional: false, options: ['A'] }, [], 'student', BLANK],
  [{ type: 'select', optional: false, options: ['A'] }, 0, 'student', undefined],
  // Without `optional`, passes require all fields except groups of check boxes. Visits require fewer fields.
  [{ type: 'select', options: ['A'] }, null, 'student', BLANK],
  [{ type: 'select', options: ['A'] }, null, 'visitor', undefined],
  [{ type: 'integer' }, '', 'student', BLANK],
  [{ type: 'integer' }, '', 'visitor', undefined],
  [{ type: 'text' }, '', 'visitor', BLANK],
  [{ type: 'check_box' }, false, 'visitor', SELECT],
  [{ type: 'check_box', options: ['A'] }, [], 'student', undefined],
])('validates the field %j with the value %j for a %s: %s', (described, value, type, expected) => {
  const fault = faultOf({ ...described, key: 'any' }, value, type);
  expect(fault?.text.split('.').at(-1)).toBe(expected);
});

it.each<[string, EntryType, object, object, string | undefined]>([
  ['permission_by', 'student', {}, { text: '' }, undefined],
  ['permission_by', 'student', {}, { text: 'Miriam' }, SELECT],
  ['permission_by', 'student', {}, { text: 'Miriam', person: { userId: 7 } }, undefined],
  // Records refer to people by their user account.
  ['permission_by', 'student', {}, { text: 'Miriam', person: {} }, 'no_account'],
  ['name', 'student', {}, { text: 'Ada', person: { userId: '' } }, 'no_account'],
  ['name', 'visitor', {}, { text: 'Ada', person: {} }, undefined],
  ['name', 'visitor', { student_id: { type: 'integer' } }, { text: 'Ada', person: {} }, undefined],
  [
    'name',
    'visitor',
    { student_id: { type: 'integer', optional: false } },
    { text: 'Ada', person: {} },
    'no_account',
  ],
])(
  'validates the field "%s" for a %s with the schema %j and the value %j: %s',
  (key, type, schema, value, expected) => {
    const fields = fieldsOf('gatePass', type, 'firstTab', schema as Record<string, GateFormField>);
    const fault = faultOf(
      fields.find((field) => field.key === key)!,
      value,
      type,
    );
    expect(fault?.text.split('.').at(-1)).toBe(expected);
  },
);

it.each(['integer', 'text', 'check_box', 'array'])(
  'shows the fields for the employee and the other visitors, even if the school sends the type "%s"',
  (type) => {
    const rows = ['visitee_id', 'additional_visitors'].map((key) =>
      rowOf({ key, type }, 'visitor'),
    );
    expect(rows).toEqual(['visitee', 'visitors']);
    expect(rows.map((row) => rowKind(row).initialValue('09:00'))).toEqual([null, null]);
  },
);

it('sends an empty text for a name field that the app does not show', () => {
  const row = rowOf({ key: 'host', type: 'text_suggestion' }, 'visitor');
  expect(rowKind(row).initialValue('09:00')).toBe('');
});

it.each([
  ['12', 12],
  ['٤٢', 42],
  ['0', 0],
  ['0042', '0042'],
  ['1234567890123456', '1234567890123456'],
  ['', null],
])('sends "%s" as %j', (typed, sent) => expect(integerOf(typed)).toBe(sent));

it("sends the school's additional fields in a list, and leaves out fields that only the page uses", () => {
  const fields = fieldsOf('userEntry', 'student', 'firstTab', {
    note: text,
    additional_details: {
      items: [
        { ...text, gate_keeping_addl_field_id: 15 },
        { ...text, gate_keeping_addl_field_id: 12 },
      ],
    },
  });
  const values = { batch: '1', name: { text: 'Ada' }, note: 'late', 15: 'a', 12: 'b' };
  expect(bodyOf(fields, values)).toEqual({
    note: 'late',
    additional_details: [
      { gate_keeping_addl_field_id: '12', value: 'b' },
      { gate_keeping_addl_field_id: '15', value: 'a' },
    ],
  });
  expect(bodyOf(fields.slice(0, 3), values)).toEqual({ note: 'late' });
});
