/*
 * Brings up the sign-in form and sends it with a user name and password; the form must be open
 * before signIn fills it in.
 */
import type { Page } from 'playwright-core';
import { openSignedOut } from './fixtures.ts';

/** Opens the form for user name and password. */
export async function openForm(page: Page) {
  await openSignedOut(page);
  await page.getByRole('button', { name: 'Sign in' }).click();
}

export async function signIn(page: Page, username: string, password: string) {
  await page.getByLabel('Username').fill(username);
  await page.getByRole('textbox', { name: 'Password' }).fill(password);
  // The key goes to the focused element, which is the password field after fill.
  await page.keyboard.press('Enter');
}
