import type { BrowserContext, Locator, Page } from 'playwright-core';
import { expect } from 'vitest';

/** What toasts have said on each page, and no test has waited for yet. */
const toasts = new WeakMap<Page, string[]>();

/** Lets `toast` know what toasts say on the pages of a phone; the fixtures call it. */
export async function keepToasts(context: BrowserContext): Promise<void> {
  await context.exposeBinding('keepToast', ({ page }, text: string) => {
    toasts.set(page, [...(toasts.get(page) ?? []), text]);
  });
  await context.addInitScript(() =>
    document.addEventListener('ionToastWillPresent', ({ target }) => {
      const { message } = target as unknown as { message: string };
      (window as unknown as { keepToast(text: string): void }).keepToast(message);
    }),
  );
}

/**
 * Waits until a toast has said a text, also one that has gone again or given way to the next. Each
 * is waited for once: the same words after a second try need a second toast.
 */
export async function toast(page: Page, text: string): Promise<void> {
  const toastsOf = () => toasts.get(page) ?? [];
  await expect.poll(toastsOf).toContainEqual(expect.stringContaining(text));
  const said = toastsOf();
  said.splice(
    said.findIndex((one) => one.includes(text)),
    1,
  );
}

/** The button with just this name. */
export const button = (place: Page | Locator, name: string) =>
  place.getByRole('button', { name, exact: true });

/** A tab inside a page. */
export const tab = (place: Page | Locator, name: string) =>
  place.locator('ion-segment-button', { hasText: name });

/** Goes back from a page that is named by its element: `back(page, 'page-chat-box')`. */
export const back = (page: Page, from: string) =>
  page.locator(from).getByRole('button', { name: 'Back' }).click();

/** Taps twice in the same place, a fifth of a second apart, however busy the machine is. */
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

/** Scrolls a list until all its rows are there, and asks again for what failed on the way. */
export async function loadAll(rows: Locator, count: number): Promise<void> {
  const page = rows.page();
  const again = button(page, 'Try again');
  await expect
    .poll(async () => {
      await page.locator('list-end').last().scrollIntoViewIfNeeded();
      if (await again.count()) await again.click();
      return rows.count();
    })
    .toBe(count);
}
