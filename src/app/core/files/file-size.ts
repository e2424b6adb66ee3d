import { Texts } from '../texts/texts.service';

const UNITS = ['bytes', 'kb', 'mb', 'gb'];

/** Writes a size for the user: `formatFileSize(1536, this.texts)` is "1.5 KB". */
export function formatFileSize(bytes: number, texts: Pick<Texts, 'get'>): string {
  // A server's record may contain an invalid size.
  const validBytes = bytes > 0 ? bytes : 0;
  const unit = Math.min(Math.floor(Math.log(validBytes || 1) / Math.log(1024)), UNITS.length - 1);
  const size = Number((validBytes / 1024 ** unit).toFixed(2));
  return texts.get(`attachment.sizes.${UNITS[unit]}`, { size });
}
