import { isIos } from '../platform/platform';

/** A file to save on the phone. */
export interface DownloadRequest {
  /** The name of the saved file. The user sees it. */
  fileName: string;
  /** If missing, the ending of the name tells the type. */
  mimeType?: string;
  url: string;
  headers?: Record<string, string>;
}

/** A link to a document that the server creates on request. The request must contain the session id. */
export interface PdfLink {
  url: string;
  sessionId: string;
}

/** The download of such a document: `downloader.downloadWithNotice(pdfRequest(title, link))`. */
export const pdfRequest = (
  title: string | null | undefined,
  { url, sessionId }: PdfLink,
): DownloadRequest => ({
  fileName: `${title ?? 'file'}.pdf`,
  mimeType: 'application/pdf',
  url,
  headers: { Cookie: `_lowtjm_ikcajas_=${sessionId}` },
});

/**
 * A file name without the characters that change the writing direction. With them, a program called "fdp.exe"
 * can look like "exe.pdf".
 */
export const plainName = (name?: string | number | null): string =>
  String(name ?? '').replace(/\p{Bidi_Control}/gu, '');

const partsOf = (name: string) => {
  const [, start, ending = ''] = /^(.*?)(\.\w+)?$/s.exec(name)!;
  return { start, ending };
};

const removeSpecialCharacters = (name: string): string =>
  plainName(name).replace(/[|\\?*<":>+[\]/'\s]/g, '');

/**
 * A name that the phone can store. Spaces stay only on iPhones. A name without letters and digits becomes
 * "file", because "?" or ".." would mean the folder itself or a hidden file.
 */
export function phoneName(name: string): string {
  const plain = isIos()
    ? name.split(' ').map(removeSpecialCharacters).join(' ')
    : removeSpecialCharacters(name);
  const { start, ending } = partsOf(plain);
  return /[\p{L}\p{N}]/u.test(start) ? plain : `file${ending}`;
}

/** Returns "Plan.pdf", or "Plan_2.pdf" if that name is taken. Shortens names that are too long for a phone. */
export function freeName(name: string, taken: Set<string>): string {
  const { start, ending } = partsOf(name);
  for (let copy = 1; ; copy++) {
    const free = start.slice(0, 70) + (copy > 1 ? `_${copy}` : '') + ending;
    if (!taken.has(free)) return free;
  }
}
