// Installs missing packages before `npm start`, `npm run build` and `npm test`. It must run without packages
// and in old versions of Node, so it is plain JavaScript.
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';

const root = new URL('..', import.meta.url);
const packagesIn = (name) =>
  existsSync(new URL(name, root))
    ? JSON.parse(readFileSync(new URL(name, root), 'utf8')).packages
    : {};
const run = (command, ...args) => execFileSync(command, args, { cwd: root, stdio: 'inherit' });

const neededPackages = packagesIn('package-lock.json');
const installedPackages = packagesIn('node_modules/.package-lock.json');
const isOutdated = Object.entries(neededPackages).some(
  ([path, { optional, version }]) =>
    path && !optional && installedPackages[path]?.version !== version,
);
if (isOutdated) {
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
      'The browser tests need Chromium or Chrome. Install it, or set the variable CHROMIUM to its full path.',
    );
    process.exit(1);
  }
}
