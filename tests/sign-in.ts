import type { Page } from 'playwright-core';

/** Opens the form for user name and password, as on a phone where nobody has signed in. */
export async function openForm(page: Page) {
  await page.addInitScript(() =>
    localStorage.setItem('store.first_launch_lang_dialog_shown', 'true'),
  );
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign in' }).click();
}

export async function signIn(page: Page, username: string, password: string) {
  await page.getByLabel('Username').fill(username);
  await page.getByRole('textbox', { name: 'Password' }).fill(password);
  await page.keyboard.press('Enter');
}
