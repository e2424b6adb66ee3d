import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['e2e/**/*.test.ts'],
    testTimeout: 20_000,
    slowTestThreshold: 10_000,
    maxWorkers: 4,
    isolate: false,
  },
});
