import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The preferred browser first: the headless shell opens no windows, so the tests take half the time. */
const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'];
const MAC_PATH = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome';

/** Returns the full path of the browser for the tests: `$CHROMIUM`, or the first of `NAMES` that is installed. */
export function findBrowser() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const paths = folders.flatMap((folder) => NAMES.map((name) => join(folder, name)));
  return [process.env.CHROMIUM, ...paths, MAC_PATH].find((path) => path && existsSync(path));
}
