import { inject, Service } from '@angular/core';
import { CommonService } from '../feedback/common.service';
import { FileSources, PickedFile } from '../platform/file-sources';
import { isIos } from '../platform/platform';
import { AttachmentFile } from './attachment-file';

export const FILE_IS_TOO_LARGE = 'file_is_too_large';
export const UNSUPPORTED_FILE = 'unsupported_file';

/** Limits that a server's form schema sets for an attachment. */
export interface FileLimits {
  /** In bytes; 5 MB when absent or 0. */
  allowedSize?: number;
  allowedTypes: string[];
}

const DEFAULT_SIZE = 5_242_880;

const DEFAULT_TYPES = new RegExp(
  [
    /image\/(jpe?g|png|gif|bmp|svg\+xml)/,
    /application\/(pdf|msword|(x-)?rtf|wpd|wordperf(ect)?|x-wpwin|vnd\.ms-works)/,
    /application\/vnd\.oasis\.opendocument\.(text|spreadsheet)/,
    /application\/vnd\.openxmlformats-officedocument\.(wordprocessingml\.document|spreadsheetml\.sheet|presentationml\.(presentation|slideshow))/,
    /application\/((vnd\.ms-|x-|x-ms)?excel|(vnd\.ms-|ms|x-ms)?powerpoint)/,
    /text\/(richtext|plain|tab-separated-values|(x-)?comma-separated-values|csv)/,
  ]
    .map(({ source }) => source)
    .join('|'),
);

/** Lets the user choose a file to attach. */
@Service()
export class FileProvider {
  private readonly sources = inject(FileSources);
  private readonly common = inject(CommonService);

  /** Answers nothing when the user backs out, and fails with `FILE_IS_TOO_LARGE` or `UNSUPPORTED_FILE`. */
  async chooseFile(limits?: FileLimits): Promise<AttachmentFile | undefined> {
    const source = isIos() ? await this.chooseSource() : 'document';
    if (!source) return undefined;
    if (source === 'photo') return attachment(await this.sources.pickPhoto());

    const picked = await this.sources.pickDocument();
    if (!picked) return undefined;
    const assertFits = (size: number) => {
      const fault = faultOf({ type: picked.type, size }, limits);
      if (fault) throw new Error(fault);
    };
    // Before it is read: a film would fill the phone's memory.
    assertFits(picked.size);
    const file = new AttachmentFile({
      ...picked,
      read: async () => {
        const content = await picked.read();
        assertFits(content.size);
        return content;
      },
    });
    // One that can't be read is attached all the same: its upload fails, and can be tried again.
    if (!picked.size)
      await file.read().catch(({ message }: Error) => {
        if (message === FILE_IS_TOO_LARGE) throw new Error(message);
      });
    return file;
  }

  async takePhoto(): Promise<AttachmentFile | undefined> {
    const photo = await this.sources.takePhoto();
    // The name that the school's server has for photos of the camera.
    return attachment(photo && { ...photo, type: 'image/jpg' });
  }

  getBarCodeData(): Promise<string | undefined> {
    return this.sources.scanBarcode();
  }

  private chooseSource(): Promise<'photo' | 'document' | undefined> {
    return this.common.offer({
      header: 'attachment.attach_from',
      options: [
        { value: 'photo', name: 'attachment.photos' },
        { value: 'document', name: 'attachment.files' },
      ],
    });
  }
}

const attachment = (file?: PickedFile) => file && new AttachmentFile(file);

/** What keeps a file from being attached. Limits from a form name the size first, the default ones the type. */
export function faultOf(
  { size, type }: { size: number; type: string },
  limits?: FileLimits,
): string | undefined {
  const tooLarge = size > (limits?.allowedSize || DEFAULT_SIZE) && FILE_IS_TOO_LARGE;
  const unsupported =
    !(limits ? limits.allowedTypes.includes(type) : DEFAULT_TYPES.test(type)) && UNSUPPORTED_FILE;
  return (limits ? tooLarge || unsupported : unsupported || tooLarge) || undefined;
}
