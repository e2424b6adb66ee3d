import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    testTimeout: 30_000,
    expect: { poll: { timeout: 10_000 } },
    slowTestThreshold: 10_000,
    maxWorkers: 4,
    isolate: false,
  },
});
