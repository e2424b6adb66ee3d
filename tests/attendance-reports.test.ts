/*
 * Checks the attendance report of one class, with its list of names and its chips that filter and
 * count. Each test starts in openReport, which replaces the school's absences with one per day, so
 * that each day has its own expected name. The tests then move back day by day while replies are
 * held or fail, and read the names again.
 */
import type { Page } from 'playwright-core';
import { absencesOf, labelsOf, mark } from '../local-school/records/attendance.ts';
import { expect, openSignedIn, setClock, test, type LocalSchool } from './fixtures.ts';

const rows = (page: Page) => page.locator('report-student span').allInnerTexts();
/**
 * The text of a chip ends with its count, so the pattern fixes only the beginning.
 */
const chip = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}`) });

/** Opens the report of Grade 5 A for a Wednesday. Since Monday, another student was absent each day. */
async function openReport(page: Page, school: LocalSchool) {
  await setClock(page, new Date(2026, 9, 7, 15, 0));
  const [riverside] = school.schools;
  const [batch] = riverside.batches;
  const students = riverside.students.filter((student) => student.batch === batch);
  const absences = absencesOf(riverside);
  // Clears what the school starts with, so that the counts follow from the marks below alone.
  absences.splice(0, absences.length);
  // The index links days and students: the first student is absent on Wednesday, the second on
  // Tuesday and the third on Monday. The tests rely on this order when they expect names[0] or
  // names[2].
  ['2026-10-07', '2026-10-06', '2026-10-05'].forEach((day, index) =>
    mark(riverside, { student: students[index], day, forenoon: true, afternoon: true, reason: '' }),
  );
  const { id, name, full_name: fullName } = batch;
  await page.addInitScript((state) => void (history.state ?? history.replaceState(state, '')), {
    batch: { id, name, fullName },
    date: '2026-10-07',
  });
  await openSignedIn(page, school, 'teacher', '/mark-attendance-report');
  return students.map(({ full_name }) => full_name);
}

test('shows the names and counts of the chosen day, even if replies arrive late', async ({
  page,
  school,
}) => {
  const names = await openReport(page, school);
  await expect.poll(() => rows(page)).toEqual(names);
  await chip(page, 'Absentees').click();
  await expect.poll(() => rows(page)).toEqual([names[0]]);

  // A colleague marks a student. The names and all counts change together.
  const [riverside] = school.schools;
  const student = riverside.students.find(({ full_name }) => full_name === names[3])!;
  const [label] = labelsOf(riverside);
  mark(riverside, { student, day: '2026-10-07', reason: '', label });
  await chip(page, 'Late').click();
  await expect.poll(() => rows(page)).toEqual([names[3]]);
  // Of 11 students, one is absent and one is late, which leaves 9. The counts are read without
  // polling because they have to change at the same moment as the names.
  expect(await page.locator('.chips b').allInnerTexts()).toEqual(['11', '9', '1', '1']);
  await chip(page, 'Absentees').click();

  // Tuesday's reply is held while the page moves on to Monday. If the late reply were shown, the
  // list would change from names[2] to names[1].
  const lateReply = school.faults.hold('date=2026-10-06');
  await page.getByLabel('Previous day').click();
  await lateReply.arrived;
  await expect.poll(() => rows(page)).toEqual([]);
  await page.getByLabel('Previous day').click();
  await expect.poll(() => rows(page)).toEqual([names[2]]);
  lateReply.release();
  await page.getByText('05 Oct').waitFor();
  await expect.poll(() => rows(page)).toEqual([names[2]]);
  await expect.poll(() => chip(page, 'Absentees').innerText()).toMatch(/1$/);
});

test('shows different messages for a day without lessons and for a failed request', async ({
  page,
  school,
}) => {
  await openReport(page, school);
  await expect.poll(() => rows(page)).toHaveLength(11);
  // The fault hits one request, so the next attempt loads the day.
  school.faults.add({ path: 'date=2026-10-06', status: 500 });
  await page.getByLabel('Previous day').click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => rows(page)).toHaveLength(11);
  // The status 422 stands for a day without lessons, so the page shows a message of its own and
  // not the failure from above.
  school.faults.add({ path: 'date=2026-10-05', status: 422 });
  await page.getByLabel('Previous day').click();
  await page.getByText('No Timetable').waitFor();
});
