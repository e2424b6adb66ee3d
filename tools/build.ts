// `npm run build -- NAME` builds the app with the settings in `builds/NAME.json`. NAME can also be the path of a file.
import { execFileSync } from 'node:child_process';
import { settingsFile, writeIndex } from './build-settings.ts';
import { joinScripts } from './join-scripts.ts';
import { keepFirebaseFiles } from './native/firebase.ts';

const build = process.argv[2];
writeIndex(build);
execFileSync('ng', ['run', 'app:bundle'], { stdio: 'inherit' });
await joinScripts('dist/app/browser');
keepFirebaseFiles(settingsFile(build));
