// `npm run build -- NAME` makes the app of `builds/NAME.json`, or of the file at a path.
import { execFileSync } from 'node:child_process';
import { writeIndex } from './build-settings.ts';
import { joinScripts } from './join-scripts.ts';

writeIndex(process.argv[2]);
execFileSync('ng', ['run', 'app:bundle'], { stdio: 'inherit' });
await joinScripts('dist/app/browser');
