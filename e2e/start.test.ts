import { expect, test } from './fixtures.ts';

test('an address whose page is yet to come says so', async ({ page }) => {
  await page.goto('/');
  await expect.poll(() => page.getByText('This page is not built yet.').isVisible()).toBe(true);
});
