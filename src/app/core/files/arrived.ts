import type { Directory } from '@capacitor/filesystem';
import { DownloadRequest } from './download';

type Expected = Pick<DownloadRequest, 'fileName' | 'mimeType'>;

/** How many bytes tell what a file is. */
const START = 1024;

const isRefusal = (start: string) =>
  /^\W*\{\s*"/.test(start) && /"(success|errors?)"\s*:/.test(start);
// Old schools' tables are pages too, which Excel opens.
const isPage = (start: string) =>
  /^\W*<(!doctype html|html|head|body)\b/i.test(start.replace(/<!--.*?-->/gs, '')) &&
  !start.includes('schemas-microsoft-com:office');

/**
 * Once a session has ended, or in a guest network, a web page or a refusal comes in a file's place, as
 * a success. `start` is what it begins with.
 */
export function isFile({ fileName, mimeType = '' }: Expected, start: string): boolean {
  const is = (ending: RegExp, type: RegExp) => ending.test(fileName) || type.test(mimeType);
  if (is(/\.pdf$/i, /\/pdf$/)) return start.includes('%PDF');
  if (is(/\.(x?html?|json)$/i, /html|json/)) return true;
  return !isPage(start) && !isRefusal(start);
}

/** Fails where the phone has saved something else in the file's place. */
export async function assertSaved(
  expected: Expected,
  place: { path: string; directory: Directory },
): Promise<void> {
  const { Filesystem } = await import('@capacitor/filesystem');
  const start = await Filesystem.readFile({ ...place, length: START }).then(
    ({ data }) => atob(data as string),
    () => undefined,
  );
  if (start !== undefined) assertFile(expected, start);
}

/** The same for a browser. */
export const assertReceived = async (expected: Expected, file: Blob): Promise<void> =>
  assertFile(expected, await file.slice(0, START).text());

function assertFile(expected: Expected, start: string): void {
  if (!isFile(expected, start)) throw new NoFile(`Something else came for ${expected.fileName}`);
}

/** The server has answered: to ask it again is no use. */
export class NoFile extends Error {}
