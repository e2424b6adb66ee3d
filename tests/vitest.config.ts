import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    testTimeout: 60_000,
    expect: { poll: { timeout: 20_000 } },
    slowTestThreshold: 10_000,
    maxWorkers: 4,
    // A busy machine that stumbles must hold nobody's work back; who runs them by hand sees each failure.
    retry: process.env['CI'] ? 1 : 0,
    isolate: false,
  },
});
