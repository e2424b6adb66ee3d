import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The first one draws no windows, and so takes half the time. */
const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'];
const ON_A_MAC = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome';

/** The full path of the browser that the tests drive: `$CHROMIUM`, else the first one that is installed. */
export function findBrowser() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const places = folders.flatMap((folder) => NAMES.map((name) => join(folder, name)));
  return [process.env.CHROMIUM, ...places, ON_A_MAC].find((place) => place && existsSync(place));
}
