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
