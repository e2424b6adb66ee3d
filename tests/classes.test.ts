import type { Page } from 'playwright-core';
import { vi } from 'vitest';
import { absencesOf } from '../local-school/records/attendance.ts';
import { accountOf, expect, openSignedIn, setClock, test } from './fixtures.ts';

const monday = new Date(2026, 9, 5, 8, 30);
const tuesday = new Date(2026, 9, 6, 8, 30);
const card = (page: Page, batch: string) =>
  page.locator('page-my-class section', { hasText: batch });

test('a teacher’s class opens the register of the day on which he taps, also the next morning', async ({
  page,
  school,
  requests,
}) => {
  await setClock(page, monday);
  await openSignedIn(page, school, 'teacher', '/tabs/my-class');
  await card(page, 'Grade 5 - A').getByText('Batch Tutor').waitFor();
  vi.setSystemTime(tuesday);
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 24 * 60 * 60 * 1000;
  });
  await card(page, 'Grade 5 - A').getByRole('button', { name: 'Attendance' }).click();
  await page.locator('li', { hasText: 'Amara Okafor' }).waitFor();
  const asked = requests.filter(({ url }) => url.includes('attendance_list'));
  expect(asked.every(({ url }) => url.includes('date=2026-10-06'))).toBe(true);
});

test('a teacher finds a student of a long class and all that the school knows of him', async ({
  page,
  school,
}) => {
  await setClock(page, monday);
  await openSignedIn(page, school, 'teacher', '/tabs/my-class');
  await card(page, 'Grade 7').getByRole('button', { name: 'Students' }).click();
  const last = school.schools[0].students.findLast(({ batch }) =>
    batch.full_name.startsWith('Grade 7'),
  )!;
  const list = page.locator('page-students');
  school.faults.add({ path: 'students.json?page=3', status: 0 });
  await list.getByPlaceholder('Search').fill(last.full_name);
  expect(await list.getByText('Student not found').count()).toBe(0);
  await list.getByRole('button', { name: 'Try again' }).click();
  await list.getByText(last.full_name).click();
  await page.locator('page-my-profile').getByText(last.full_name).first().waitFor();
});

test('a family sees today’s lessons first, and the subjects of the child in use', async ({
  page,
  school,
}) => {
  await setClock(page, tuesday);
  await openSignedIn(page, school, 'guardian', '/timetable');
  const lessons = page.locator('page-timetable');
  await lessons.getByRole('tab', { name: 'Tuesday', selected: true }).waitFor();
  const [child] = accountOf(school, 'guardian').students;
  const lesson = child.batch.timetable.find(({ weekday }) => weekday === 2)!;
  await lessons.getByText(lesson.subject_name).first().waitFor();

  school.faults.add({ path: 'subjects', status: 500 });
  await page.goto('/subjects');
  await page.getByRole('button', { name: 'Try again' }).click();
  for (const { name } of child.batch.subjects.slice(0, 3))
    await page.locator('page-subjects').getByText(name, { exact: true }).waitFor();
});

test('a family learns in two taps what the child has missed, whatever the first try brought', async ({
  page,
  school,
}) => {
  const [student] = accountOf(school, 'student').students;
  for (const absence of absencesOf(school.schools[0]))
    if (absence.student === student) absence.reason = 'Stayed at the sea';
  school.faults.add({ path: 'reports.json', status: 200, body: { success: false } });
  await openSignedIn(page, school, 'student', '/student-attendance');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Total Working Hours').waitFor();
  school.faults.add({ path: 'reports.json', status: 500 });
  await page.getByText('Leaves', { exact: true }).click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Absent :').first().click();
  await page.getByText('Reason : Stayed at the sea').first().waitFor();
});
