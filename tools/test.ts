// `npm test` runs all checks at the same time. It prints the output of each check when the check ends, and the
// number of failed and passed tests at the end.
import { spawn } from 'node:child_process';
import { stripVTControlCharacters } from 'node:util';
import { writeIndex } from './build-settings.ts';

const checks = {
  'Types and style': 'npm run --silent lint',
  'Unit tests': 'ng test --watch=false',
  'Browser tests': 'node tools/build.ts && vitest run --config tests/vitest.config.ts',
};

interface Result {
  name: string;
  passed: boolean;
  seconds: number;
  output: string;
}

function run(name: string, command: string): Promise<Result> {
  const start = Date.now();
  const env = { ...process.env, ...(process.stdout.isTTY && { FORCE_COLOR: '1' }) };
  const check = spawn(command, { env, shell: true, stdio: ['ignore', 'pipe', 'pipe'] });
  let output = '';
  for (const stream of [check.stdout, check.stderr])
    stream.setEncoding('utf8').on('data', (text: string) => (output += text));
  return new Promise((resolve) =>
    check.on('close', (code) => {
      const seconds = Math.round((Date.now() - start) / 1000);
      resolve({ name, passed: code === 0, seconds, output: output.trim() });
    }),
  );
}

/** Reads the number of failed or passed tests from the last lines of a check: "Tests  1 failed | 11 passed (12)". */
function count({ output, passed }: Result, kind: 'failed' | 'passed'): number {
  const summary = /^ *Tests .*$/m.exec(stripVTControlCharacters(output))?.[0];
  const tests = Number(new RegExp(`(\\d+) ${kind}`).exec(summary ?? '')?.[1] ?? 0);
  // A check without tests counts as one test, and so does a failure outside of the tests.
  return tests || Number(kind === 'failed' ? !passed : passed && !summary);
}

writeIndex();
console.log(`${Object.keys(checks).join(', ')} run at the same time. This takes a minute or two…`);
const results = await Promise.all(
  Object.entries(checks).map(async ([name, command]) => {
    const result = await run(name, command);
    console.log(`\n━━ ${name}\n\n${result.output}`);
    return result;
  }),
);

console.log();
for (const { name, passed, seconds } of results)
  console.log(`${passed ? '✓' : '✗'} ${name} ${passed ? 'passed' : 'FAILED'} (${seconds} s)`);
const [failed, passed] = (['failed', 'passed'] as const).map((kind) =>
  results.reduce((sum, result) => sum + count(result, kind), 0),
);
console.log(`\nTests  ${failed ? `${failed} failed | ` : ''}${passed} passed (${failed + passed})`);
process.exitCode = failed ? 1 : 0;
