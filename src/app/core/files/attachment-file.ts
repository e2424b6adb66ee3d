import { signal } from '@angular/core';
import { Subject } from 'rxjs';
import { PickedFile } from '../platform/file-sources';
import { plainName } from './download';

/** An uploaded file, as forms send it to the school. */
export interface AttachmentRecord {
  attachment_name: string;
  attachment_type: string;
  attachment_size: number;
  attachment_path: string;
}

const NOT_CHOSEN: PickedFile = {
  name: '',
  type: '',
  size: 0,
  read: () => Promise.reject(new Error('The phone has not handed over the file.')),
};

/** A file that the user has attached to a form, with the state of its upload. The form sends its `record`. */
export class AttachmentFile {
  /** Some forms send this id, but it means nothing to the server. */
  readonly id = crypto.randomUUID();
  readonly name: string;
  readonly type: string;
  private readonly content = signal<Blob | undefined>(undefined);
  /** The percentage that has been sent. */
  readonly uploadProgress = signal(0);
  readonly uploadComplete = signal(false);
  /** The upload has failed. The user can retry it. */
  readonly isCanceled = signal(false);
  /** Emits when the user removes the file from the form. This cancels the upload. */
  readonly removed = new Subject<void>();
  /** The file's path in the school's storage, percent-encoded. */
  path = '';
  /** The user is still choosing the file: see `expectedFile`. */
  readonly isExpected: boolean;

  constructor(private readonly picked: PickedFile) {
    this.name = plainName(picked.name).trim().replace(/\s/g, '_');
    this.type = picked.type;
    this.isExpected = picked === NOT_CHOSEN;
  }

  get size(): number {
    return this.content()?.size ?? this.picked.size;
  }

  /** Reads the content. If the phone can't read the file now, a later try may succeed. */
  async read(): Promise<Blob> {
    const content = this.content() ?? (await this.picked.read());
    // Some phones return an empty file if they can't reach the real one.
    if (!content.size) throw new Error(`Nothing in ${this.name}`);
    this.content.set(content);
    return content;
  }

  get record(): AttachmentRecord {
    return {
      attachment_name: this.name,
      attachment_type: this.type,
      attachment_size: this.size,
      attachment_path: decoded(this.path),
    };
  }
}

/**
 * Takes the place of a file in a form while the user chooses the file and the phone fetches it, for example
 * from a cloud. It never counts as uploaded, so the form can't be sent without the file.
 */
export const expectedFile = (): AttachmentFile => new AttachmentFile(NOT_CHOSEN);

function decoded(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    // The storage has not encoded the name: "50%_off.pdf".
    return path;
  }
}
