/*
 * Takes an exam from the start to the answer sheet, and reads the reports of different classes,
 * both as a student. The exam is a web page in a frame inside a dialog, so its fields are reached
 * through the frame and the app's own buttons through the page. Each interrupted attempt has to
 * end on the exam list again, since the next attempt starts there.
 */
import type { Page } from 'playwright-core';
import { address, expect, openSignedIn, test } from './fixtures.ts';
import { toast } from './screen.ts';

/**
 * Takes the last match, because pages or dialogs opened earlier can leave a button with the same
 * name in the document.
 */
const tap = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last().click();
const openExam = async (page: Page, name: string) => {
  await page.locator('ion-card', { hasText: name }).getByText('View Exam').click();
  await tap(page, 'Start Exam');
};

test('lets a student take an exam, and shows the answers afterwards', async ({
  page,
  school,
  expectedFaults,
}) => {
  // The web page of the exam logs these errors in the console.
  expectedFaults.push('start_exam', 'sessionStorage', 'ERR_INTERNET_DISCONNECTED');
  await openSignedIn(page, school, 'student');
  await page.getByRole('link', { name: 'Online Exam' }).click();
  // Finds the frame anew at each use, so it can be set up before a dialog exists and serves each
  // later attempt.
  const exam = page.frameLocator('dialog iframe');

  // First the network fails, then the server opens another page, then the connection is lost during the exam.
  school.faults.add({ path: 'start_exam', status: 0 });
  await openExam(page, 'Science quiz');
  await toast(page, 'Error while loading the exam');
  await expect.poll(() => address(page)).toBe('/online-exam');
  await openExam(page, 'Geography');
  await toast(page, 'Could not load the exam.');
  await expect.poll(() => address(page)).toBe('/online-exam');
  await openExam(page, 'Science quiz');
  await exam.getByLabel('23').check();
  await page.context().setOffline(true);
  await expect.poll(() => address(page)).toBe('/errors');
  await tap(page, 'CLOSE');
  await page.context().setOffline(false);
  await expect.poll(() => address(page)).toBe('/online-exam');

  await openExam(page, 'Science quiz');
  await exam.getByLabel('23').check();
  // The tags are typed as part of the answer. The answer sheet is expected to show the sentence
  // without them.
  await exam.getByLabel('Answer 3').fill('It is lighter <b>than water</b>');
  await exam.getByRole('button', { name: 'Submit' }).click();
  await expect.poll(() => address(page)).toBe('/online-exam');
  await expect.poll(() => page.locator('dialog').count()).toBe(0);

  await tap(page, 'View Results');
  const result = page.locator('ion-card', { hasText: 'Science quiz' }).last();
  await result.getByText('1/8').waitFor();
  await result.getByText('Not Evaluated').waitFor();
  await result.getByText('View Answersheet').click();
  await page.getByText('It is lighter than water').waitFor();
  await expect.poll(() => page.locator('.letter').allInnerTexts()).toEqual(['B', 'B', 'B']);
});

test('shows the reports of the chosen class, and clears them if the next class fails to load', async ({
  page,
  school,
}) => {
  await openSignedIn(page, school, 'student', '/exam-reports');
  await page.getByText('No reports').waitFor();
  await tap(page, 'CHANGE');
  // Keeps the name of this class to check at the end that the bar no longer shows it.
  const previousClass = page.locator('ion-action-sheet button').last();
  const name = await previousClass.innerText();
  await previousClass.click();
  await page.getByText('Oral part').waitFor();
  const download = page.waitForEvent('download');
  await tap(page, 'Oral part');
  expect((await download).suggestedFilename()).toBe('Oral part.pdf');

  // The status is 200 and only the body reports the failure, so the app has to read the body, show
  // its message and remove the reports of the previous class.
  school.faults.add({
    path: 'student_reports',
    status: 200,
    body: { success: false, error: 'Closed today.' },
  });
  await tap(page, 'CHANGE');
  await page.locator('ion-action-sheet button').first().click();
  await toast(page, 'Closed today.');
  await page.getByRole('button', { name: 'Try again' }).waitFor();
  await expect.poll(() => page.getByText('Oral part').count()).toBe(0);
  await expect.poll(() => page.locator('.bar-line').innerText()).not.toContain(name);
});
