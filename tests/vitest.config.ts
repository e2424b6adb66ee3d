import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    // The schools and the phone are in the same time zone: see `newPhone`.
    env: { TZ: 'Europe/Berlin' },
    testTimeout: 60_000,
    expect: { poll: { timeout: 20_000 } },
    slowTestThreshold: 10_000,
    maxWorkers: 4,
    isolate: false,
  },
});
