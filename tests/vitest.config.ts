import { configDefaults, defineConfig } from 'vitest/config';
import type { Reporter } from 'vitest/node';

/** Names what passed only at its second try: each has a cause, in the test or in the app. */
const secondTries: Reporter = {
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
    testTimeout: 60_000,
    expect: { poll: { timeout: 20_000 } },
    slowTestThreshold: 10_000,
    maxWorkers: 4,
    // A busy machine that stumbles must hold nobody's work back; who runs them by hand sees each failure.
    retry: process.env['CI'] ? 1 : 0,
    reporters: [...configDefaults.reporters, secondTries],
    isolate: false,
  },
});
