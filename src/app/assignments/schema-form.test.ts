/*
 * Checks the pure functions that turn a server's field descriptions into start values, errors and
 * values to send. Small schemas written in the tables test single fields, and `SCHEMA` tests
 * fields that depend on each other. Where a form has several fields, `startValues` fills them all
 * before the other functions read the values.
 */
import {
  faultsOf,
  FormSchema,
  isScheduled,
  SchemaField,
  startValues,
  Values,
  valuesToSend,
  withDetails,
} from './schema-form';

/**
 * The parents form a chain: `maximum_mark` needs `evaluation_type` to be 0, which is only enabled
 * while `enable_evaluation` is true.
 */
const SCHEMA: FormSchema = {
  title: { type: 'text', optional: true, min: 5, max: 8 },
  enable_evaluation: { type: 'boolean' },
  evaluation_type: {
    type: 'integer',
    items: [],
    parent: 'enable_evaluation',
    parent_condition: true,
  },
  maximum_mark: {
    type: 'integer',
    min: 1,
    max: 100,
    parent: 'evaluation_type',
    parent_condition: 0,
  },
  schedule_publish: { type: 'boolean' },
  scheduled_at: { type: 'date_time', parent: 'schedule_publish', parent_condition: true },
};

/**
 * Joins the short error keys of each field in the order in which `faultsIn` lists them, such as
 * `min_length,presence`. Fields without errors have no entry, so looking them up gives undefined.
 */
const keys = (faults: ReturnType<typeof faultsOf>) =>
  Object.fromEntries(
    Object.entries(faults).map(([name, found]) => [
      name,
      found.map(([key]) => key.replace('assignments.errors.', '')).join(),
    ]),
  );

// Three spaces are both shorter than 5 and blank, so they have two errors. `<b>` counts as text in
// a title, because tags are only stripped from `content`. The Arabic digits mean 10.5, which is
// above 10.
it.each<[string, SchemaField, unknown, string | undefined]>([
  ['title', { type: 'text', min: 5 }, '   ', 'min_length,presence'],
  ['title', { type: 'text', optional: true }, '', 'presence'],
  ['title', { type: 'text', max: 3 }, 'long', 'max_length'],
  ['title', { type: 'text' }, '<b>', undefined],
  ['content', { type: 'text' }, '<p>&nbsp;</p>', 'presence'],
  ['content', { type: 'text' }, '<p><img src="a.png"></p>', undefined],
  ['marks', { type: 'integer', min: 0, max: 10 }, 0, undefined],
  ['marks', { type: 'integer', min: 0, max: 10 }, '١٠٫٥', 'max'],
  ['marks', { type: 'integer', min: 0, max: 10 }, '-1', 'min'],
  ['marks', { type: 'integer' }, 'ten', 'number'],
  ['marks', { type: 'integer' }, ' ', 'select'],
  ['marks', { type: 'integer', optional: true }, null, undefined],
  ['flag', { type: 'boolean' }, false, undefined],
  ['level', { type: 'select' }, 0, undefined],
  ['level', { type: 'select' }, null, 'select'],
  ['student_ids', { type: 'array', optional: true }, [], 'select'],
  // The user can't fill these in.
  ['is_published', { type: 'boolean' }, null, undefined],
  ['colours', { type: 'array' }, [], undefined],
  ['new', { type: 'not known yet' }, null, undefined],
])('the field %s, %o, with the value %o has the error %s', (name, field, value, expected) => {
  expect(keys(faultsOf({ [name]: field }, { [name]: value }))[name]).toBe(expected);
});

// In the first case, `evaluation_type` is 0 as `maximum_mark` demands, but `isEnabled` also
// follows the chain up to `enable_evaluation`, so both are left out. The text "true" fails because
// the comparison is strict.
it.each<[string, Values, string[]]>([
  ['the parent is disabled', { enable_evaluation: false, evaluation_type: 0 }, []],
  [
    'the parent has another value',
    { enable_evaluation: true, evaluation_type: 1 },
    ['evaluation_type'],
  ],
  ['the parent has the text "true"', { enable_evaluation: 'true', evaluation_type: 0 }, []],
  [
    'both parents have the right value',
    { enable_evaluation: true, evaluation_type: 0 },
    ['evaluation_type', 'maximum_mark'],
  ],
])('sends only enabled fields: %s', (_, values, expected) => {
  const sent = valuesToSend(SCHEMA, { ...startValues(SCHEMA), ...values });
  // These fields have no parent, so they are sent in each case and would hide the difference.
  const always = ['title', 'enable_evaluation', 'schedule_publish'];
  expect(Object.keys(sent).filter((name) => !always.includes(name))).toEqual(expected);
});

it('keeps stored values, and detects scheduled publishing by the fields that depend on it', () => {
  const values = startValues(SCHEMA, { title: 'Plan', schedule_publish: true, unknown: 1 });
  expect(values).toMatchObject({ title: 'Plan', maximum_mark: 0, evaluation_type: null });
  expect(values).not.toHaveProperty('unknown');
  expect(isScheduled(SCHEMA, values)).toBe(true);
  // `schedule_publish` is still true here, but no field depends on it any more.
  const { scheduled_at: _, ...withoutTime } = SCHEMA;
  expect(isScheduled(withoutTime, values)).toBe(false);
});

// The default only replaces a missing value, not null. The empty `items` array still means
// "several choices", because it is truthy.
it.each<[string, SchemaField, Values, unknown]>([
  ['the default, if the record lacks it', { default: true }, {}, true],
  ['false, if it is null', { default: true }, { comments: null }, false],
  [
    'no choice, if it is null and has several choices',
    { default: true, items: [] },
    { comments: null },
    null,
  ],
])('a boolean field starts with %s', (_, field, stored, expected) => {
  const schema = { comments: { ...field, type: 'boolean' } };
  expect(startValues(schema, stored)).toEqual({ comments: expected });
});

it.each([
  ['date_time', '2026-03-29T22:00', '2026-03-29T22:00:00'],
  ['integer', '٧٫٥', 7.5],
  ['integer', '1,000', 1000],
  ['integer', '', null],
])('sends a field of type %s with "%s" as %o', (type, value, expected) => {
  expect(valuesToSend({ field: { type } }, { field: value })).toEqual({ field: expected });
});

it('checks additional fields like all others, and sends them as a list of texts', () => {
  const schema = withDetails({
    additional_details: {
      type: 'array',
      items: [
        { id: 7, type: 'text_field', label: 'Room', is_mandatory: true },
        { id: 3, type: 'select_box', label: 'Year', options: ['2026', '2027'] },
        { id: 4, type: 'not known yet', label: 'Colour', is_mandatory: true },
      ],
    },
  });
  // Stored texts belong to fields by position, not by ID: field 7 gets the first, field 3 gets
  // "2027", and field 4 starts empty.
  const values = startValues(schema, { additional_details: ['', '2027'] });
  // Field 4 is mandatory and empty too, but its unknown type has no input, so it has no error. It
  // is still sent below, which keeps the positions in the list.
  expect(keys(faultsOf(schema, values))).toEqual({ 'additional_details/7': 'required' });
  expect(valuesToSend(schema, { ...values, 'additional_details/7': 'Library' })).toEqual({
    additional_details: ['Library', '2027', ''],
  });
});
