// `npm start` runs the app against the local school, rebuilt as files change; `npm start -- NAME` the build of `builds/NAME.json`.
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { setTimeout } from 'node:timers/promises';
import { PASSWORD, sampleAccounts } from '../local-school/records/schools.ts';
import { writeIndex } from './build-settings.ts';

/** The port, or the next one that nobody uses. */
async function freePort(port: number, host: string): Promise<number> {
  const server = createServer().listen(port, host);
  const free = await once(server, 'listening').then(
    () => true,
    () => false,
  );
  server.close();
  return free ? port : freePort(port + 1, host);
}

const answers = (address: string) =>
  fetch(address).then(
    ({ ok }) => ok,
    () => false,
  );

const { MULTI_SCHOOL_MODE } = writeIndex(process.argv[2]).AppSettings;
const schoolPort = String(await freePort(3000, '127.0.0.1'));
const appPort = String(await freePort(4200, 'localhost'));
const env = { ...process.env, SCHOOL_PORT: schoolPort };

const running: ChildProcess[] = [
  // The folder, as a new feature is a new file in it.
  spawn('node', ['--watch-path=local-school', '--watch-preserve-output', 'local-school/main.ts'], {
    env,
    stdio: 'inherit',
  }),
  // Its errors and warnings come on the other stream.
  spawn('ng', ['serve', '--port', appPort], {
    env,
    stdio: ['inherit', 'ignore', 'inherit'],
  }),
];
let isOpen = true;
const stop = () => {
  isOpen = false;
  running.forEach((one) => one.kill());
};
running.forEach((one) =>
  one.on('exit', (code) => {
    process.exitCode ||= code ?? 0;
    stop();
  }),
);
// Ctrl-C reaches all of them by itself; this one waits for the others.
process.on('SIGINT', () => {}).on('SIGTERM', stop);
// Who ends npm alone leaves this one without a word.
const { ppid } = process;
setInterval(() => process.ppid !== ppid && stop(), 1000).unref();

console.log('Building the app…');
const address = `http://localhost:${appPort}`;
while (isOpen && !(await answers(address))) await setTimeout(200);

if (isOpen) {
  const accounts = sampleAccounts.map(({ username, who }) => `  ${username.padEnd(10)} ${who}`);
  console.log(`
The school is open: ${address}
${MULTI_SCHOOL_MODE ? '\nFind the school "Riverside", "Hilltop" or "Alnoor" in the app.' : ''}
Sign in with the password "${PASSWORD}" as
${accounts.join('\n')}

Ctrl-C closes it.`);
}
