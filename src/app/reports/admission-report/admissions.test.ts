/*
 * Checks how stages get their text and CSS class, and how replies of different shapes become the
 * same entries.
 */
import { entriesOf, statusLine } from './admissions';

it.each([
  [undefined, 'New', 'status-new'],
  ['Processed', 'Processed', 'status-processed'],
  ['alloted', 'alloted', 'status-qualify'],
  // Schools can add stages.
  ['Contacted', 'Contacted', 'status-reject'],
])('shows the stage %j as "%s"', (name, data, classKey) =>
  expect(statusLine(name, 'New')).toEqual({ data, classKey }),
);

// In the second reply, the name of the nested course wins over the entry's own "Art 2027".
it.each([
  { data: [{ id: 1, name: 'Art' }] },
  { data: [{ id: 1, name: 'Art 2027', course: { course_name: 'Art' } }] },
  { courses: [{ id: 1, course_name: 'Art' }] },
  { academic_years: [{ id: 1, name: 'Art' }] },
])('reads the entries of %j', (reply) =>
  expect(entriesOf({ success: true, ...reply })).toEqual([{ id: 1, name: 'Art' }]),
);
