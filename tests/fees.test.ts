import type { Page } from 'playwright-core';
import { dueOf, feesOf, pay } from '../local-school/records/fees.ts';
import { accountOf, expect, openSignedIn, test, type LocalSchool } from './fixtures.ts';
import { back, button, toast } from './screen.ts';

const card = (page: Page, name: string) =>
  page.locator('page-fees ion-card').filter({ hasText: name });
const feeOf = (school: LocalSchool, name: string, index = 0) =>
  feesOf(school.schools[index]).find((fee) => fee.name === name && dueOf(fee))!;
const payButton = (page: Page) =>
  page.locator('.pay-box').getByRole('button', { name: /pay fees/i });

/** Opens the payment page. It is in a new tab, as in the browser of a phone. */
async function openPaymentPage(page: Page): Promise<Page> {
  const popup = page.waitForEvent('popup');
  await payButton(page).click();
  return popup;
}
/** Returns to the app. The headless browser never hides a page, so the test sends the event itself. */
const returnToApp = (page: Page) =>
  page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')));

test('pays a part of a fee, and shows the rest and the receipt', async ({ page, school }) => {
  await openSignedIn(page, school, 'student', '/fees');
  await card(page, 'Tuition fee').getByRole('button', { name: 'View Fees' }).click();
  const amount = page.getByRole('textbox', { name: 'Enter the amount to pay' });
  await amount.fill('٧٥٠');
  // If the user returns from another app before the payment page opens, they still pay the typed amount.
  const detailsReply = school.faults.hold('fee_details');
  const popup = openPaymentPage(page);
  await detailsReply.arrived;
  await returnToApp(page);
  await expect.poll(() => amount.inputValue()).toBe('1500.00');
  detailsReply.release();
  const payment = await popup;
  await payment.getByText('Total: £ 750.00').waitFor();
  await payment.getByRole('button', { name: 'Pay', exact: true }).click();
  await payment.getByText('Thank you').waitFor();

  const fee = page.locator('page-fees-details');
  school.faults.add({ path: 'fee_details', status: 0 });
  await returnToApp(page);
  await page.getByRole('button', { name: 'Try again' }).waitFor();
  await expect.poll(() => fee.getByText('Not Paid').count()).toBe(0);
  await expect.poll(() => payButton(page).count()).toBe(0);
  await page.getByRole('button', { name: 'Try again' }).click();
  await fee.locator('p', { hasText: 'Due Amount' }).getByText('£ 750.00').waitFor();
  const download = page.waitForEvent('download');
  await fee.getByRole('button', { name: 'Receipt' }).click();
  expect((await download).suggestedFilename()).toMatch(/^R\d+-1\.pdf$/);

  await fee.getByRole('button', { name: 'Back' }).click();
  await card(page, 'Tuition fee').getByText('£ 750.00').waitFor();
  await expect.poll(() => page.getByText('please wait').count()).toBe(0);
});

test('opens one payment page, and asks to wait until the payment is confirmed', async ({
  page,
  school,
}) => {
  const waitNotice = (element: string) => page.locator(element).getByText('please wait');
  await openSignedIn(page, school, 'student', '/fees');
  await card(page, 'Tuition fee').getByRole('button', { name: 'View Fees' }).click();
  await openPaymentPage(page);
  // The fee has loaded again, but the browser with the payment page is not visible yet.
  await waitNotice('page-fees-details').waitFor();
  await page.locator('page-fees-details send-button ion-spinner').waitFor();
  await payButton(page).click({ force: true });
  await returnToApp(page);
  await expect.poll(() => payButton(page).isEnabled()).toBe(true);
  expect(page.context().pages()).toHaveLength(2);

  // The phone has closed the app meanwhile.
  await page.goto('/fees');
  await waitNotice('page-fees').waitFor();
  await card(page, 'Boarding house').getByRole('button', { name: 'View Fees' }).click();
  await waitNotice('page-fees-details').waitFor();
  await back(page, 'page-fees-details');
  await page.locator('page-fees-details').waitFor({ state: 'detached' });
  await waitNotice('page-fees').waitFor();
  pay(school.schools[0], feeOf(school, 'Tuition fee'), 1500);
  await returnToApp(page);
  await card(page, 'Tuition fee').waitFor({ state: 'detached' });
  await expect.poll(() => waitNotice('page-fees').count()).toBe(0);
});

test('after a payment, a failure to load the fees does not look like a failed payment', async ({
  page,
  school,
}) => {
  /** The reload fails with an error of the server, and the next one succeeds. */
  const failOnce = async (path: string, reload: () => Promise<unknown>) => {
    school.faults.add({ path, status: 500 });
    await reload();
    await page.getByText('This could not be loaded.').waitFor();
    await button(page, 'Try again').click();
    await page.getByText('please wait').last().waitFor();
    // In tests, a toast stays open until the next one.
    expect(await page.locator('ion-toast').count()).toBe(0);
  };
  await openSignedIn(page, school, 'student', '/fees');
  await card(page, 'Tuition fee').getByRole('button', { name: 'View Fees' }).click();
  await openPaymentPage(page);
  await page.getByText('please wait').waitFor();
  await failOnce('fee_details', () => returnToApp(page));
  await failOnce('fee_dues', () => back(page, 'page-fees-details'));
  await button(page, 'Pay All').click();
  await page.getByRole('checkbox', { name: 'Tuition fee' }).check();
  await openPaymentPage(page);
  await expect.poll(() => page.getByRole('checkbox', { checked: true }).count()).toBe(0);
  await failOnce('pay_all_fees', () => returnToApp(page));
});

test('opens no payment page if the fee was paid by somebody else', async ({ page, school }) => {
  await openSignedIn(page, school, 'student', '/fees');
  await card(page, 'Boarding house').getByRole('button', { name: 'View Fees' }).click();
  await payButton(page).waitFor();
  pay(school.schools[0], feeOf(school, 'Boarding house'), 640);
  const opened = page.waitForEvent('dialog');
  void payButton(page).click();
  const dialog = await opened;
  expect(dialog.message()).toBe('No payment required.');
  await dialog.accept();
  await page.locator('page-fees-details').getByText('Paid', { exact: true }).waitFor();
  expect(page.context().pages()).toHaveLength(1);
});

test('pays several fees together, and clears the selection', async ({ page, school, requests }) => {
  await openSignedIn(page, school, 'student', '/pay-all-fees');
  await page.getByRole('checkbox', { name: 'Tuition fee' }).check();
  await page.getByRole('checkbox', { name: 'Transport Fees' }).check();
  const amount = page.getByRole('textbox', { name: 'Amount for Tuition fee' });
  await amount.fill('2000');
  await payButton(page).click();
  await toast(page, 'Selected fee(s) should not be empty');
  await amount.fill('750.5');
  await page.locator('.pay-box').getByText('(£ 961)').waitFor();

  // If a request fails, a toast says so, and the selection stays.
  for (const fault of [{ status: 500 }, { status: 200, body: {} }]) {
    school.faults.add({ path: 'get_payment_data', ...fault });
    await payButton(page).click();
    await toast(page, 'Please try again');
  }
  const payment = await openPaymentPage(page);
  await payment.getByText('Total: £ 961.00').waitFor();
  const sent = requests.findLast(({ url }) => url.includes('get_payment_data'))!;
  expect(new URL(sent.url).pathname).toContain('//api/finance_transactions');
  const body = (await sent.json()) as { transactions: Record<string, { amount: number }> };
  expect(Object.values(body.transactions).map((transaction) => transaction.amount)).toEqual([
    750.5, 210.5,
  ]);

  await payment.getByRole('button', { name: 'Pay', exact: true }).click();
  await payment.getByText('Thank you').waitFor();
  await returnToApp(page);
  await page.getByText('Max. 749.50').waitFor();
  await page.getByText('please wait before you pay again').waitFor();
  await expect.poll(() => page.getByRole('checkbox', { checked: true }).count()).toBe(0);
  await expect.poll(() => page.getByRole('checkbox', { name: 'Transport Fees' }).count()).toBe(0);
});

test('shows a toast if the school has no payment page', async ({ page, school }) => {
  const fee = { name: 'Choir', finance_type: 'FinanceFee', amount_to_pay: '12.00' };
  const fees = { fees_details: [fee], online_payment_details: { payment_enabled: true } };
  school.faults.add({ path: 'pay_all_fees', status: 200, body: { success: true, fees } });
  school.faults.add({ path: 'get_payment_data', status: 200, body: { payment_token: 'x' } });
  await openSignedIn(page, school, 'student', '/pay-all-fees');
  await page.getByRole('checkbox', { name: 'Choir' }).check();
  await payButton(page).click();
  await toast(page, 'The payment page could not be opened');
});

test('shows the fees of the class that was chosen last', async ({ page, school, requests }) => {
  await openSignedIn(page, school, 'student', '/pay-all-fees');
  const { students } = accountOf(school, 'student');
  const first = school.schools[0].batches[0];
  const choose = async (name: string) => {
    await page.locator('ion-select').click();
    await page.getByRole('radio', { name }).click();
    await page.locator('ion-popover').waitFor({ state: 'detached' });
  };
  await page.getByRole('checkbox', { name: 'Tuition fee' }).check();
  // The fees of the class that the server has chosen are not requested again.
  expect(requests.filter(({ url }) => url.includes('pay_all_fees'))).toHaveLength(1);
  const oldReply = school.faults.hold(`batch_id=${first.id}`);
  await choose(first.full_name);
  await oldReply.arrived;
  await expect.poll(() => page.getByRole('checkbox').count()).toBe(0);
  school.faults.add({ path: `batch_id=${students[0].batch.id}`, status: 500 });
  await choose(students[0].batch.full_name);
  await page.getByRole('button', { name: 'Try again' }).waitFor();
  oldReply.release();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('checkbox', { name: 'Tuition fee' }).waitFor();
  await expect.poll(() => page.getByRole('checkbox', { name: 'Laboratory fee' }).count()).toBe(0);
  await expect.poll(() => page.getByRole('checkbox', { checked: true }).count()).toBe(0);
});

test('shows the name of the child, and opens the page for all fees with a class that has fees', async ({
  page,
  school,
}) => {
  const [child] = accountOf(school, 'guardian').students;
  const [, batch] = school.schools[0].batches;
  const fee = { ...feeOf(school, 'Laboratory fee'), id: 9001, student: child, batch };
  feesOf(school.schools[0]).push(fee);
  await openSignedIn(page, school, 'guardian', '/fees');
  await page.locator('page-fees ion-title').getByText(child.full_name).waitFor();
  await button(page, 'Pay All').click();
  await page.getByRole('checkbox', { name: 'Laboratory fee' }).waitFor();
  const chosen = () =>
    page.locator('ion-select').evaluate((select: HTMLSelectElement) => Number(select.value));
  await expect.poll(chosen).toBe(batch.id);
});

test('disables the payment of a fee if another one is due earlier', async ({ page, school }) => {
  await openSignedIn(page, school, 'student@hilltop', '/pay-all-fees');
  await page.getByRole('checkbox', { name: 'Boarding house' }).check();
  await page.getByText('Other fee with earlier due dates are present').waitFor();
  await expect.poll(() => payButton(page).isDisabled()).toBe(true);
});
