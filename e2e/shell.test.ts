import type { Page } from 'playwright-core';
import { describe } from 'vitest';
import { expect, test } from './fixtures.ts';

/** What earlier use left in the phone's store. */
async function store(page: Page, values: Record<string, unknown>): Promise<void> {
  await page.addInitScript((stored) => {
    if (sessionStorage.getItem('stored')) return;
    sessionStorage.setItem('stored', '1');
    for (const [key, value] of Object.entries(stored))
      localStorage.setItem(`store.${key}`, JSON.stringify(value));
  }, values);
}

const address = (page: Page) => new URL(page.url()).pathname;

const launches = [
  { opens: '/tutorial', stored: {} },
  { opens: '/tabs/home', stored: { accesstoken: 'x' } },
  { opens: '/tutorial', stored: { accesstoken: 'x', is_first_launch: true } },
  { opens: '/change-password', stored: { accesstoken: 'x', passwordResetRequired: 1 } },
];
const launchesOfGroup = [
  { opens: '/walkthrough', stored: { accesstoken: 'x', schools: { 101: {} } } },
  { opens: '/tabs/home', stored: { accesstoken: 'x', is_first_launch: true } },
  { opens: '/schools-list', stored: { schools: { 101: {} }, is_first_launch: true } },
  { opens: '/school-login', stored: { schools: {}, is_first_launch: true } },
];

test.for(launches)('a launch with $stored opens $opens', async ({ stored, opens }, { page }) => {
  await store(page, stored);
  await page.goto('/');
  await expect.poll(() => address(page)).toBe(opens);
});

describe('in a build for many schools', () => {
  test.override({ build: 'local-group' });

  test.for(launchesOfGroup)(
    'a launch with $stored opens $opens',
    async ({ stored, opens }, { page }) => {
      await store(page, stored);
      await page.goto('/');
      await expect.poll(() => address(page)).toBe(opens);
    },
  );
});
