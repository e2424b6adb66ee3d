// `npm start` runs the app with the local school, and updates both when a file changes. `npm start -- NAME` uses
// the settings in `builds/NAME.json`.
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { setTimeout } from 'node:timers/promises';
import { PASSWORD, sampleAccounts } from '../local-school/records/schools.ts';
import { writeIndex } from './build-settings.ts';

/** Returns the port, or the next free port if another program uses it. */
async function freePort(port: number, host: string): Promise<number> {
  const server = createServer().listen(port, host);
  const free = await once(server, 'listening').then(
    () => true,
    () => false,
  );
  server.close();
  return free ? port : freePort(port + 1, host);
}

const isReachable = (address: string) =>
  fetch(address).then(
    ({ ok }) => ok,
    () => false,
  );

const { MULTI_SCHOOL_MODE } = writeIndex(process.argv[2]).AppSettings;
const schoolPort = String(await freePort(3000, '127.0.0.1'));
const appPort = String(await freePort(4200, 'localhost'));
const env = { ...process.env, SCHOOL_PORT: schoolPort };

const servers: ChildProcess[] = [
  // Watches the whole folder, because a new feature is a new file.
  spawn('node', ['--watch-path=local-school', '--watch-preserve-output', 'local-school/main.ts'], {
    env,
    stdio: 'inherit',
  }),
  // Hides the normal output. Errors and warnings are in stderr.
  // On Linux, its file watcher can miss a new folder inside a new folder. Polling finds it.
  spawn('ng', ['serve', '--port', appPort, '--poll', '1000'], {
    env,
    stdio: ['inherit', 'ignore', 'inherit'],
  }),
];
let isRunning = true;
const stop = () => {
  isRunning = false;
  servers.forEach((server) => server.kill());
};
servers.forEach((server) =>
  server.on('exit', (code) => {
    process.exitCode ||= code ?? 0;
    stop();
  }),
);
// Ctrl-C also reaches the two servers. This program ignores it, and ends when the servers have ended.
process.on('SIGINT', () => {}).on('SIGTERM', stop);
// If only npm is ended, this program gets no signal. It notices that its parent process has changed.
const { ppid } = process;
setInterval(() => process.ppid !== ppid && stop(), 1000).unref();

console.log('Building the app…');
const address = `http://localhost:${appPort}`;
while (isRunning && !(await isReachable(address))) await setTimeout(200);

if (isRunning) {
  const accounts = sampleAccounts.map(({ username, who }) => `  ${username.padEnd(10)} ${who}`);
  console.log(`
The app is ready: ${address}
${MULTI_SCHOOL_MODE ? '\nIn the app, search for the school "Riverside", "Hilltop" or "Alnoor".' : ''}
Sign in with the password "${PASSWORD}" as
${accounts.join('\n')}

Press Ctrl-C to stop.`);
}
