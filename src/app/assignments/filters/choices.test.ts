import {
  canApply,
  Choices,
  filtersOf,
  isVisible,
  restoredChoice,
  NOTHING_CHOSEN,
  Section,
  withChecked,
} from './choices';

const { submission_type: types, status: states } = NOTHING_CHOSEN;
const online = withChecked(types, 'online');
const grade5 = { id: 12, full_name: 'Grade 5' };

it.each<[string, Partial<Choices>, boolean]>([
  ['nothing', NOTHING_CHOSEN, false],
  [
    'a class without a subject',
    { batch_subject: { selectedBatch: grade5, selectedSubjects: [] } },
    false,
  ],
  ['a subject', { subject: { selectedSubjects: [7] } }, true],
  ['any type', { submission_type: withChecked(types, 'all') }, true],
  ['a state alone', { status: withChecked(states, 'accepted') }, false],
  ['one of two days', { date: { startDate: '2026-12-01' } }, false],
  ['both days', { date: { startDate: '2026-12-01', endDate: '2026-12-05' } }, true],
  [
    'a range without its last day',
    { date_range: { dateRange: -1, startDate: '2026-12-01' } },
    false,
  ],
  ['the last week', { date_range: { dateRange: 7, startDate: null } }, true],
  ['an employee', { department_employee: { selectedEmployees: [51] } }, true],
])('checks if the filter can be applied: %s', (_, choices, expected) => {
  expect(canApply(choices)).toBe(expected);
});

it.each<[Section, string | null, unknown]>([
  ['subject', '{"selectedSubjects":[7]}', { selectedSubjects: [7] }],
  ['subject', '{"selectedSubjects":null}', NOTHING_CHOSEN.subject],
  ['batch_subject', '{"selectedSubjects":[7]}', NOTHING_CHOSEN.batch_subject],
  ['submission_type', '{}', NOTHING_CHOSEN.submission_type],
  ['date', null, NOTHING_CHOSEN.date],
  ['date', '{"start', NOTHING_CHOSEN.date],
  ['assignment', '[40]', [40]],
])('restores the section "%s" from the stored text %s as %o', (section, text, expected) => {
  expect(restoredChoice(section, text)).toEqual(expected);
});

it('filters by status only if students can answer', () => {
  const status = withChecked(states, 'answered');
  const noAnswers = { submission_type: withChecked(types, 'no_submission'), status };
  expect([isVisible('status', noAnswers), filtersOf(noAnswers).status]).toEqual([false, []]);
  expect(filtersOf({ submission_type: online, status })).toMatchObject({
    submission_type: ['online'],
    status: ['answered'],
  });
});

it('sends a range as a number of days or as two dates, and empty values for missing sections', () => {
  const range = { startDate: '2026-12-01', endDate: '2026-12-05' };
  const days = filtersOf({ date_range: { ...range, dateRange: -1 } });
  expect(days).toMatchObject({ start_date: '2026-12-01', end_date: '2026-12-05' });
  expect(days).not.toHaveProperty('date_range');
  expect(filtersOf({ date_range: { ...range, dateRange: 30 } })).toEqual({
    batch_id: null,
    subject_id: [],
    submission_type: null,
    status: [],
    date: null,
    assignment: null,
    employee_id: null,
    date_range: 30,
  });
});
