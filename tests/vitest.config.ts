import { configDefaults, defineConfig } from 'vitest/config';
import type { Reporter } from 'vitest/node';

/** Lists tests that passed only at the second try: something is wrong in the test or in the app. */
const flakyTests: Reporter = {
  onTestRunEnd(modules) {
    for (const { children, relativeModuleId } of modules)
      for (const test of children.allTests('passed'))
        if (test.diagnostic()?.flaky)
          console.log(`Needed a second try: ${relativeModuleId} > ${test.fullName}`);
  },
};

export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    // The schools and the phone are in the same time zone: see `newPhone`.
    env: { TZ: 'Europe/Berlin' },
    testTimeout: 60_000,
    expect: { poll: { timeout: 20_000 } },
    slowTestThreshold: 10_000,
    maxWorkers: 4,
    // In CI, a failure on a busy machine must not stop other work. On a developer's machine, every failure counts.
    retry: process.env['CI'] ? 1 : 0,
    reporters: [...configDefaults.reporters, flakyTests],
    isolate: false,
  },
});
