import { isArrived } from './arrived';

const sent = {
  title: 'Questions',
  content: '<p>Unit 2 &amp; 3</p>',
  duedate: '2026-12-24T22:00:00',
  student_ids: [12, 7],
};

it.each<[string, object, number | undefined, boolean]>([
  [
    'the same, as the server writes it',
    { content: '<p>Unit 2 & 3</p>\n', student_ids: [7, 12] },
    0,
    true,
  ],
  ['last week’s', { duedate: '2026-12-17T22:00:00' }, 0, false],
  ['without a due date', { duedate: null }, 0, false],
  ['for other students', { student_ids: [7] }, 0, false],
  ['with other words', { content: '<p>Unit 4</p>' }, 0, false],
  ['answered already', {}, 3, false],
])('knows what was sent before: %s', (_, stored, totalAnswers, expected) => {
  expect(isArrived(sent, { values: { ...sent, ...stored }, totalAnswers })).toBe(expected);
});
