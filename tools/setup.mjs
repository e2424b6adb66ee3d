// Runs before `npm start` and `npm test`, under any Node: plain JavaScript without packages.
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';

const root = new URL('..', import.meta.url);
const packages = (name) =>
  existsSync(new URL(name, root))
    ? JSON.parse(readFileSync(new URL(name, root), 'utf8')).packages
    : {};
const run = (command, ...args) => execFileSync(command, args, { cwd: root, stdio: 'inherit' });

const wanted = packages('package-lock.json');
const present = packages('node_modules/.package-lock.json');
const stale = Object.entries(wanted).some(
  ([path, { optional, version }]) => path && !optional && present[path]?.version !== version,
);
if (stale) {
  console.log('Installing packages…');
  run('npm', 'install', '--no-save', '--loglevel=error', '--no-audit', '--no-fund');
}

if (process.argv.includes('--browser')) {
  const { findBrowser } = await import('./browser.mjs');
  if (!findBrowser() && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    run('apt-get', 'update', '-qq');
    run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', 'chromium-headless-shell');
  }
  if (!findBrowser()) {
    console.error(
      'The browser tests need Chromium or Chrome: install it, or set CHROMIUM to its full path.',
    );
    process.exit(1);
  }
}
