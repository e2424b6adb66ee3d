import type { Page } from 'playwright-core';
import { absencesOf } from '../local-school/records/attendance.ts';
import { lessonsOn } from '../local-school/records/days.ts';
import { address, expect, openSignedIn, setClock, test, type LocalSchool } from './fixtures.ts';
import { tab, toast } from './screen.ts';

/** Opens the older register by its address, because no menu has a link to it. */
async function openDays(page: Page, school: LocalSchool, name = 'Grade 5 - A') {
  // A Wednesday.
  await setClock(page, new Date(2026, 9, 7, 15, 0));
  const [riverside] = school.schools;
  const batch = riverside.batches.find(({ full_name }) => full_name === name)!;
  const { id, full_name: fullName } = batch;
  await page.addInitScript((state) => void (history.state ?? history.replaceState(state, '')), {
    batch: { id, name: batch.name, fullName, startDate: '2026-01-01', endDate: '2026-12-31' },
  });
  await openSignedIn(page, school, 'teacher', '/academic-days');
  return { riverside, batch };
}

const tap = (page: Page, name: string | RegExp) =>
  page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .last()
    .click();

test('saves the absentees of a day after a failed request, and shows them in the report', async ({
  page,
  school,
}) => {
  const { riverside, batch } = await openDays(page, school);
  await tap(page, 'MARK ABSENTEES');
  const students = riverside.students.filter((student) => student.batch === batch);
  const [first, second] = students.map(({ full_name }) => full_name);
  await page.getByText('No student selected').waitFor();
  // A new order is no unsaved change.
  await tap(page, 'Sort By');
  await page.getByRole('radio', { name: 'Roll No.' }).click();
  await page.locator('ion-popover').waitFor({ state: 'hidden' });
  await tap(page, 'Back');
  await expect.poll(() => address(page)).toBe('/academic-days');
  await tap(page, 'MARK ABSENTEES');
  await tap(page, `Absent, ${first}`);
  await tap(page, `Absent, ${second}`);
  await page.getByRole('checkbox', { name: 'Afternoon' }).first().uncheck();
  await page.getByPlaceholder('Reason').first().fill('Dentist');
  await page.getByText('2 Students selected').waitFor();
  // Students that the search hides are saved, too.
  await page.getByPlaceholder('Search').fill(second);
  await expect.poll(() => page.locator('absentee-mark').count()).toBe(1);

  school.faults.add({ path: 'update_attendances', status: 500 });
  await tap(page, 'Save Absentees');
  await toast(page, 'Something went wrong. Please try again later.');
  // During the next save, the teacher marks another student and leaves. When they return, the list waits for the save.
  await page.getByPlaceholder('Search').fill('');
  const third = await page
    .getByRole('button', { name: `Absent, ${students[2].full_name}` })
    .boundingBox();
  const reply = school.faults.hold('update_attendances');
  await tap(page, 'Save Absentees');
  await reply.arrived;
  await page.mouse.click(third!.x + 9, third!.y + 9);
  await page.getByText('2 Students selected').waitFor();
  await page.getByRole('button', { name: 'Back' }).last().dispatchEvent('click');
  await tap(page, 'Leave');
  await tap(page, 'MARK ABSENTEES');
  await page.locator('row-skeletons').waitFor();
  reply.release();
  await page.getByText('2 Students selected').waitFor();
  await tap(page, 'Save Absentees');
  await expect.poll(() => address(page)).toBe('/report-students-list');
  await page.getByText(`2/${students.length}`).waitFor();
  const saved = absencesOf(riverside).filter(({ day }) => day === '2026-10-07');
  expect(saved.filter(({ student }) => student.batch === batch)).toMatchObject([
    { student: { full_name: first }, forenoon: true, afternoon: false, reason: 'Dentist' },
    { student: { full_name: second }, forenoon: true, afternoon: true, reason: '' },
  ]);

  await tap(page, 'Back');
  await page.locator('page-academic-days li', { hasText: '7th Oct' }).getByText('EDIT').waitFor();
  await tap(page, 'VIEW REPORTS');
  await page.getByText('Total working days').waitFor();
  await page.getByText('Attendance', { exact: true }).last().click();
  const today = page.getByText('07 October');
  await expect
    .poll(async () => {
      await page.locator('more-rows').last().scrollIntoViewIfNeeded();
      return today.count();
    })
    .toBe(1);
  await today.click();
  await page.getByText(`2/${students.length}`).waitFor();
});

test('loads earlier days of a class, and opens the lessons of a day', async ({
  page,
  school,
  requests,
}) => {
  await openDays(page, school, 'Grade 10 - Science and technology');
  await page.getByText('MARK ABSENTEES').or(page.getByText('EDIT')).first().waitFor();
  await page.locator('list-end').scrollIntoViewIfNeeded();
  await expect
    .poll(() =>
      requests
        .filter(({ url }) => url.includes('academic_days'))
        .map(({ url }) => url.split('?')[1]),
    )
    .toContain('start_date=2026-04-10&end_date=2026-07-08');
  await page.locator('li ion-button').last().click();
  const lessons = page.locator('page-subjects-list');
  await lessons.locator('lesson-hours').first().waitFor();
  // "Next day" is hidden until the user has changed the day.
  const next = lessons.getByRole('button', { name: 'Next day' });
  await lessons.getByRole('button', { name: 'Previous day' }).waitFor();
  await expect.poll(() => next.count()).toBe(0);
  school.faults.add({ path: 'batch_subject_attendances', status: 422 });
  await lessons.getByRole('button', { name: 'Previous day' }).click();
  await next.waitFor();
  await lessons.getByText('No Timetable').waitFor();
});

test('opens the lessons of a day, even if the overview of the class failed to load', async ({
  page,
  school,
}) => {
  school.faults.add({ path: 'batch_reports', status: 500, times: 2 });
  await openDays(page, school, 'Grade 10 - Science and technology');
  await tap(page, 'VIEW REPORTS');
  const report = page.locator('page-attendance-report');
  await report.getByText('This could not be loaded.').waitFor();
  await tab(report, 'Attendance').click();
  await report.locator('ion-item').first().click();
  await expect.poll(() => address(page)).toBe('/report-subjects-list');
});

test('saves the absentees of a lesson for this lesson only', async ({ page, school }) => {
  await setClock(page, new Date(2026, 9, 7, 15, 0));
  const [riverside] = school.schools;
  const date = '2026-10-07';
  const [, lesson] = lessonsOn(riverside, date).filter(
    ({ batch }) => batch.attendance_type !== 'Daily',
  );
  const { batch, class_timing_id: classTimingId } = lesson;
  const [subject] = lesson.subjects;
  await page.addInitScript((state) => void (history.state ?? history.replaceState(state, '')), {
    batch: { id: batch.id, name: batch.name, fullName: batch.full_name },
    date,
    subjectId: subject.id,
    classTimingId,
  });
  await openSignedIn(page, school, 'teacher', '/subject-absentees-list');
  const student = riverside.students.find((student) => student.batch === batch)!;
  await tap(page, `Absent, ${student.full_name}`);
  await page.getByText('1 Student selected').waitFor();
  expect(await page.getByRole('checkbox').count(), 'a lesson has no half days').toBe(0);
  school.faults.add({ path: 'update_attendances', status: 500 });
  await tap(page, 'Save Absentees');
  await toast(page, 'Something went wrong. Please try again later.');
  await tap(page, 'Save Absentees');
  const report = page.locator('page-report-subject-students-list');
  await report.getByText(student.full_name).waitFor();
  const saved = absencesOf(riverside).filter(
    (absence) => absence.day === date && absence.student === student,
  );
  expect(saved).toMatchObject([{ class_timing_id: classTimingId, subject }]);
});
