import { accountOf, expect, openSignedIn, test } from './fixtures.ts';
import { toast } from './screen.ts';

test('a tap leads to the partner service, signed in there', async ({ page, school }) => {
  await openSignedIn(page, school, 'guardian', '/tabs/lumora');
  const partner = page.context().waitForEvent('page');
  await page.getByText('Seek Help').click();
  const handOver = (await partner).getByText('Lumora opens');
  await expect.poll(() => handOver.textContent()).toContain('"Action": "SeekHelp"');
  expect(await handOver.textContent()).toContain('"AccessTokenSignature"');
});

test('an employee says what he scans, however often he taps', async ({ page, school }) => {
  school.partnerUsers.add(String(accountOf(school, 'teacher').user_id));
  await openSignedIn(page, school, 'teacher');
  await page.getByRole('button', { name: 'Scan' }).dblclick();
  // A list of tabs may hold only tabs.
  expect(await page.getByRole('tablist').getByRole('button').count()).toBe(0);
  const partner = page.context().waitForEvent('page');
  await page.getByRole('button', { name: 'Ask Question' }).click();
  const handOver = (await partner).getByText('Lumora opens');
  await expect.poll(() => handOver.textContent()).toContain('"type": "text"');
});

test('the open tab is marked, even if its button comes late', async ({ page, school }) => {
  const answer = school.faults.hold('pluginStatus');
  await openSignedIn(page, school, 'guardian', '/tabs/lumora');
  await page.getByText('Seek Help').waitFor();
  await page.getByRole('tab', { name: 'My Class' }).waitFor();
  answer.release();
  await page.getByRole('tab', { name: 'Solution', selected: true }).waitFor();
});

test.describe('when the server fails', () => {
  test.override({ expectedFaults: ['500'] });

  test('the user learns that the file did not come', async ({ page, school }) => {
    school.faults.add({ path: 'integration_doc.pdf', status: 500 });
    await openSignedIn(page, school, 'guardian');
    await page.getByRole('button', { name: 'Know more' }).click();
    await toast(page, 'Error downloading the file.');
  });
});
