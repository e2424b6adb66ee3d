import { cpSync, existsSync, readFileSync, rmSync } from 'node:fs';
import { join, parse } from 'node:path';

/** The names that Firebase's console gives to the files, and that the projects expect. */
const FILES = { android: 'google-services.json', ios: 'GoogleService-Info.plist' };

/** The files of the last build, for `npx cap sync`. */
const KEPT = 'dist/app/firebase';

/** Keeps the Firebase files that lie beside a build's settings, and removes those of the build before. */
export function keepFirebaseFiles(settingsFile: string): void {
  rmSync(KEPT, { recursive: true, force: true });
  const { dir, name } = parse(settingsFile);
  for (const file of Object.values(FILES)) {
    const own = join(dir, `${name}.${file}`);
    if (existsSync(own)) cpSync(own, join(KEPT, file));
  }
}

/** Replaces the Firebase file in a project's folder by the one of the last build. Without one, only removes the old file. */
export function placeFirebaseFile(
  platform: keyof typeof FILES,
  folder: string,
  appId: string,
): void {
  const file = FILES[platform];
  const kept = join(KEPT, file);
  rmSync(join(folder, file), { force: true });
  if (!existsSync(kept)) {
    console.warn(`There is no ${file} beside the build's settings: the app gets no pushes.`);
    return;
  }
  // Both formats put the id between quotes or tags.
  if (!readFileSync(kept, 'utf8').split(/["<>]/).includes(appId))
    throw new Error(`The build's ${file} belongs to another app than ${appId}.`);
  cpSync(kept, join(folder, file));
}
