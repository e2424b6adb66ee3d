import { Texts } from '../texts/texts.service';

const UNITS = ['bytes', 'kb', 'mb', 'gb'];

/** 1536 reads "1.5 KB". */
export function formatFileSize(bytes: number, texts: Pick<Texts, 'get'>): string {
  // A record may hold anything.
  const known = bytes > 0 ? bytes : 0;
  const unit = Math.min(Math.floor(Math.log(known || 1) / Math.log(1024)), UNITS.length - 1);
  const size = Number((known / 1024 ** unit).toFixed(2));
  return texts.get(`attachment.sizes.${UNITS[unit]}`, { size });
}
