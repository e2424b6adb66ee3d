import type { Directory } from '@capacitor/filesystem';
import { DownloadRequest } from './download';

type Expected = Pick<DownloadRequest, 'fileName' | 'mimeType'>;

/** The number of bytes at the start of a file that are enough to recognise its type. */
const START_LENGTH = 1024;

const isRefusal = (start: string) =>
  /^\W*\{\s*"/.test(start) && /"(success|errors?)"\s*:/.test(start);
// Some schools create Excel tables as HTML. These are no web pages.
const isWebPage = (start: string) =>
  /^\W*<(!doctype html|html|head|body)\b/i.test(start.replace(/<!--.*?-->/gs, '')) &&
  !start.includes('schemas-microsoft-com:office');

/**
 * Whether a download is the expected file. After the end of a session, or in a guest network, a web page or an
 * error arrives instead, with a status of success. `start` is the start of the content.
 */
export function isExpectedFile({ fileName, mimeType = '' }: Expected, start: string): boolean {
  const matches = (ending: RegExp, type: RegExp) => ending.test(fileName) || type.test(mimeType);
  if (matches(/\.pdf$/i, /\/pdf$/)) return start.includes('%PDF');
  if (matches(/\.(x?html?|json)$/i, /html|json/)) return true;
  return !isWebPage(start) && !isRefusal(start);
}

/** Fails if the phone has saved something else than the expected file. */
export async function verifySavedFile(
  expected: Expected,
  place: { path: string; directory: Directory },
): Promise<void> {
  const { Filesystem } = await import('@capacitor/filesystem');
  const start = await Filesystem.readFile({ ...place, length: START_LENGTH }).then(
    ({ data }) => atob(data as string),
    () => undefined,
  );
  if (start !== undefined) verifyStart(expected, start);
}

/** The same for content that the app has not saved yet. */
export const verifyBlob = async (expected: Expected, file: Blob): Promise<void> =>
  verifyStart(expected, await file.slice(0, START_LENGTH).text());

function verifyStart(expected: Expected, start: string): void {
  if (!isExpectedFile(expected, start))
    throw new WrongFile(`The reply is not the file ${expected.fileName}`);
}

/** The server has replied, but not with the file. A retry would not help. */
export class WrongFile extends Error {}
