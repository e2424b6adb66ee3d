import { signal } from '@angular/core';
import { Subject } from 'rxjs';
import { PickedFile } from '../platform/file-sources';
import { plainName } from './download';

/** The uploaded file as the school server's forms receive it. */
export interface AttachmentRecord {
  attachment_name: string;
  attachment_type: string;
  attachment_size: number;
  attachment_path: string;
}

/** A file that the user attached, from its picking until its form is sent. */
export class AttachmentFile {
  /** Of no meaning to the server; some forms send it along. */
  readonly id = crypto.randomUUID();
  readonly name: string;
  readonly type: string;
  private readonly content = signal<Blob | undefined>(undefined);
  /** Percentage that has been sent. */
  readonly uploadProgress = signal(0);
  readonly uploadComplete = signal(false);
  /** The upload ended without success; it can be tried again. */
  readonly isCanceled = signal(false);
  /** The user has taken it off his form: no use to go on sending it. */
  readonly removed = new Subject<void>();
  /** Where the school's storage keeps the file, percent-encoded. */
  path = '';

  constructor(private readonly picked: PickedFile) {
    this.name = plainName(picked.name).trim().replace(/\s/g, '_');
    this.type = picked.type;
  }

  get size(): number {
    return this.content()?.size ?? this.picked.size;
  }

  /** What is in the file. Fails when the phone does not give it, and may succeed the next time. */
  async read(): Promise<Blob> {
    const content = this.content() ?? (await this.picked.read());
    // Some phones answer so for a file that is out of their reach.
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

function decoded(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    // A name like "50%_off.pdf" that the storage did not encode.
    return path;
  }
}
