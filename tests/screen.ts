import type { BrowserContext, Locator, Page } from 'playwright-core';
import { expect } from 'vitest';

/** The texts of the toasts on each page, without those that the test has already waited for. */
const toasts = new WeakMap<Page, string[]>();

/** Records the texts of toasts on all pages of a phone, for `toast`. The fixtures call it. */
export async function recordToasts(context: BrowserContext): Promise<void> {
  await context.exposeBinding('recordToast', ({ page }, text: string) => {
    toasts.set(page, [...(toasts.get(page) ?? []), text]);
  });
  await context.addInitScript(() =>
    document.addEventListener('ionToastWillPresent', ({ target }) => {
      const { message } = target as unknown as { message: string };
      (window as unknown as { recordToast(text: string): void }).recordToast(message);
    }),
  );
}

/**
 * Waits until a toast with this text has appeared. The toast may already be closed. Each toast counts only
 * once: if a test waits for the same text again, the app must show a new toast.
 */
export async function toast(page: Page, text: string): Promise<void> {
  const toastsOf = () => toasts.get(page) ?? [];
  await expect.poll(toastsOf).toContainEqual(expect.stringContaining(text));
  const texts = toastsOf();
  texts.splice(
    texts.findIndex((message) => message.includes(text)),
    1,
  );
}

/** The button with exactly this name. */
export const button = (place: Page | Locator, name: string) =>
  place.getByRole('button', { name, exact: true });

/** A tab inside a page. */
export const tab = (place: Page | Locator, name: string) =>
  place.locator('ion-segment-button', { hasText: name });

/** Taps "Back" on a page. `from` is the page's element: `back(page, 'page-chat-box')`. */
export const back = (page: Page, from: string) =>
  page.locator(from).getByRole('button', { name: 'Back' }).click();

/** Taps twice in the same place, 200 ms apart, even on a busy machine. */
export async function tapTwice(target: Locator): Promise<void> {
  await target.click({ trial: true });
  const { x, y, width, height } = (await target.boundingBox())!;
  const page = target.page();
  const phone = await page.context().newCDPSession(page);
  const now = Date.now() / 1000;
  for (const clickCount of [1, 2]) {
    for (const type of ['mousePressed', 'mouseReleased'] as const)
      await phone.send('Input.dispatchMouseEvent', {
        x: x + width / 2,
        y: y + height / 2,
        type,
        timestamp: now + clickCount * 0.2,
        button: 'left',
        clickCount,
      });
    await page.waitForTimeout(200);
  }
}

/** Scrolls a list until it has all its rows. If a request fails, taps "Try again". */
export async function loadAll(rows: Locator, count: number): Promise<void> {
  const page = rows.page();
  const retry = button(page, 'Try again');
  await expect
    .poll(async () => {
      await page.locator('list-end').last().scrollIntoViewIfNeeded();
      if (await retry.count()) await retry.click();
      return rows.count();
    })
    .toBe(count);
}
