import { inject, Service } from '@angular/core';
import { CommonService } from '../feedback/common.service';
import { FileSources, PickedFile } from '../platform/file-sources';
import { isIos } from '../platform/platform';
import { AttachmentFile } from './attachment-file';

export const FILE_IS_TOO_LARGE = 'file_is_too_large';
export const UNSUPPORTED_FILE = 'unsupported_file';

/** Limits that a server's form schema sets for an attachment. */
export interface FileLimits {
  /** In bytes. If missing or 0, 5 MB. */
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

/**
 * Lets the user choose a file, take a photo or scan a barcode: `const photo = await this.files.takePhoto()`.
 * Each method returns undefined if the user cancels. To attach files to a form, use `<attachment-field>`.
 */
@Service()
export class FileProvider {
  private readonly sources = inject(FileSources);
  private readonly common = inject(CommonService);

  /** Fails with `FILE_IS_TOO_LARGE` or `UNSUPPORTED_FILE` if the file is outside the limits. */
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
    // Check the size before the app reads the file: a long video would fill the phone's memory.
    assertFits(picked.size);
    const file = new AttachmentFile({
      ...picked,
      read: async () => {
        const content = await picked.read();
        assertFits(content.size);
        return content;
      },
    });
    // Attach a file that can't be read, too. Its upload fails, and the user can retry it.
    if (!picked.size)
      await file.read().catch(({ message }: Error) => {
        if (message === FILE_IS_TOO_LARGE) throw new Error(message);
      });
    return file;
  }

  async takePhoto(): Promise<AttachmentFile | undefined> {
    const photo = await this.sources.takePhoto();
    // The school's server expects this type for photos from the camera.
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

/**
 * Returns the reason why a file can't be attached, or undefined. If both the size and the type are wrong,
 * it returns the size for limits of a form, and the type for the default limits.
 */
export function faultOf(
  { size, type }: { size: number; type: string },
  limits?: FileLimits,
): string | undefined {
  const tooLarge = size > (limits?.allowedSize || DEFAULT_SIZE) && FILE_IS_TOO_LARGE;
  const unsupported =
    !(limits ? limits.allowedTypes.includes(type) : DEFAULT_TYPES.test(type)) && UNSUPPORTED_FILE;
  return (limits ? tooLarge || unsupported : unsupported || tooLarge) || undefined;
}
