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

export const pdfRequest = (title: string, { url, sessionId }: PdfLink): DownloadRequest => ({
  fileName: `${title}.pdf`,
  mimeType: 'application/pdf',
  url,
  headers: { Cookie: `_lowtjm_ikcajas_=${sessionId}` },
});

/** Once a session has ended, or in a guest network, a web page comes in a document's place, as a success. */
export const isPageInstead = (fileName: string, start: string): boolean =>
  /\.pdf$/i.test(fileName) && /^\W*<(!doctype html|html)/i.test(start);

/** Without the marks that turn letters round: behind them, "fdp.exe" reads "exe.pdf". */
export const plainName = (name: string): string => name.replace(/\p{Bidi_Control}/gu, '');

/** A name that every phone can store. */
const removeSpecialCharacters = (name: string): string =>
  plainName(name).replace(/[|\\?*<":>+[\]/'\s]/g, '');

/** iPhones keep the blanks. */
export const phoneName = (name: string): string =>
  isIos() ? name.split(' ').map(removeSpecialCharacters).join(' ') : removeSpecialCharacters(name);

/** "Plan.pdf", or "Plan_2.pdf" if that is taken; never longer than a phone allows. */
export function freeName(name: string, taken: Set<string>): string {
  const [, start, ending = ''] = /^(.*?)(\.\w+)?$/s.exec(name)!;
  for (let copy = 1; ; copy++) {
    const free = start.slice(0, 70) + (copy > 1 ? `_${copy}` : '') + ending;
    if (!taken.has(free)) return free;
  }
}
