/** A file to save on the phone. */
export interface DownloadRequest {
  /** The name under which it is saved and shown. */
  fileName: string;
  mimeType: string;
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

/** A name that every phone can store. */
export const removeSpecialCharacters = (name: string): string =>
  name.replace(/[|\\?*<":>+[\]/'\s]/g, '');
