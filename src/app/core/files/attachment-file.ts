import { signal } from '@angular/core';
import { Subject } from 'rxjs';
import { PickedFile } from '../platform/file-sources';

/** The uploaded file as the school server's forms receive it. */
export interface AttachmentRecord {
  attachment_name: string;
  attachment_type: string;
  attachment_size: number;
  attachment_path: string;
}

/** A file that the user attached, from its picking until its form is sent. */
export class AttachmentFile {
  readonly name: string;
  readonly type: string;
  readonly size: number;
  readonly content: Blob;
  /** Percentage that has been sent. */
  readonly uploadProgress = signal(0);
  readonly uploadComplete = signal(false);
  /** The upload ended without success; it can be tried again. */
  readonly isCanceled = signal(false);
  /** The user has taken it off his form: no use to go on sending it. */
  readonly removed = new Subject<void>();
  /** Where the school's storage keeps the file, percent-encoded. */
  path = '';

  constructor(file: PickedFile) {
    this.name = file.name.trim().replace(/\s/g, '_');
    this.type = file.type;
    this.size = file.size;
    this.content = file.content;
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

function decoded(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    // A name like "50%_off.pdf" that the storage did not encode.
    return path;
  }
}
