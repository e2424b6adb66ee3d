import { expect, openSignedIn, test } from './fixtures.ts';

test('an address whose page is yet to come says so', async ({ page, school }) => {
  await openSignedIn(page, school, 'teacher');
  await expect.poll(() => page.getByText('This page is not built yet.').isVisible()).toBe(true);
  await expect.poll(() => page.getByRole('tab', { name: 'My Class' }).isVisible()).toBe(true);
});
