import { accountOf, expect, openSignedIn, test } from './fixtures.ts';
import { toast } from './screen.ts';

test('opens the partner service with the user signed in', async ({ page, school }) => {
  await openSignedIn(page, school, 'guardian', '/tabs/lumora');
  const partner = page.context().waitForEvent('page');
  await page.getByText('Seek Help').click();
  const handOver = (await partner).getByText('Lumora opens');
  await expect.poll(() => handOver.textContent()).toContain('"Action": "SeekHelp"');
  expect(await handOver.textContent()).toContain('"AccessTokenSignature"');
});

test('asks employees once what they want to scan, even after a double tap', async ({
  page,
  school,
}) => {
  school.partnerUsers.add(String(accountOf(school, 'teacher').user_id));
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('button', { name: 'Scan' }).dblclick();
  // Screen readers expect only tabs in a tab list.
  expect(await page.getByRole('tablist').getByRole('button').count()).toBe(0);
  const partner = page.context().waitForEvent('page');
  await page.getByRole('button', { name: 'Ask Question' }).click();
  const handOver = (await partner).getByText('Lumora opens');
  await expect.poll(() => handOver.textContent()).toContain('"type": "text"');
});

test('marks the open tab, even if its button appears later', async ({ page, school }) => {
  const statusReply = school.faults.hold('pluginStatus');
  await openSignedIn(page, school, 'guardian', '/tabs/lumora');
  await page.getByText('Seek Help').waitFor();
  await page.getByRole('tab', { name: 'My Class' }).waitFor();
  statusReply.release();
  await page.getByRole('tab', { name: 'Solution', selected: true }).waitFor();
});

test.describe('when the server fails', () => {
  test.override({ expectedFaults: ['500'] });

  test('shows a toast if the file fails to download', async ({ page, school }) => {
    school.faults.add({ path: 'integration_doc.pdf', status: 500 });
    await openSignedIn(page, school, 'guardian');
    await page.getByRole('button', { name: 'Know more' }).click();
    await toast(page, 'Error downloading the file.');
  });
});
