import { isIos } from '../platform/platform';

/** A file to save on the phone. */
export interface DownloadRequest {
  /** The name under which it is saved and shown. */
  fileName: string;
  /** Known by the name where the server does not tell it. */
  mimeType?: string;
  url: string;
  headers?: Record<string, string>;
}

/** A document that the school's server makes on demand, for who brings the session back to it. */
export interface PdfLink {
  url: string;
  sessionId: string;
}

export const pdfRequest = (
  title: string | null | undefined,
  { url, sessionId }: PdfLink,
): DownloadRequest => ({
  fileName: `${title ?? 'file'}.pdf`,
  mimeType: 'application/pdf',
  url,
  headers: { Cookie: `_lowtjm_ikcajas_=${sessionId}` },
});

/** Without the marks that turn letters round: behind them, "fdp.exe" reads "exe.pdf". */
export const plainName = (name?: string | number | null): string =>
  String(name ?? '').replace(/\p{Bidi_Control}/gu, '');

const partsOf = (name: string) => {
  const [, start, ending = ''] = /^(.*?)(\.\w+)?$/s.exec(name)!;
  return { start, ending };
};

/** A name that every phone can store. */
const removeSpecialCharacters = (name: string): string =>
  plainName(name).replace(/[|\\?*<":>+[\]/'\s]/g, '');

/** iPhones keep the blanks. A name of signs alone ("?", "..") would mean the folder itself, or hide the file. */
export function phoneName(name: string): string {
  const plain = isIos()
    ? name.split(' ').map(removeSpecialCharacters).join(' ')
    : removeSpecialCharacters(name);
  const { start, ending } = partsOf(plain);
  return /[\p{L}\p{N}]/u.test(start) ? plain : `file${ending}`;
}

/** "Plan.pdf", or "Plan_2.pdf" if that is taken; never longer than a phone allows. */
export function freeName(name: string, taken: Set<string>): string {
  const { start, ending } = partsOf(name);
  for (let copy = 1; ; copy++) {
    const free = start.slice(0, 70) + (copy > 1 ? `_${copy}` : '') + ending;
    if (!taken.has(free)) return free;
  }
}
