import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  model,
  signal,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CommonService } from '../feedback/common.service';
import { Id } from '../models/model';
import { Texts } from '../texts/texts.service';
import { TranslatorPipe } from '../texts/translator.pipe';
import { AttachmentChip } from './attachment-chip';
import { AttachmentFile } from './attachment-file';
import { formatFileSize } from './file-size';
import { FILE_IS_TOO_LARGE, FileLimits, FileProvider, UNSUPPORTED_FILE } from './file.provider';
import { schoolTakes } from './school-takes';
import { UploadProvider } from './upload.provider';

const FAULT_TEXTS: Record<string, string> = {
  [FILE_IS_TOO_LARGE]: 'errors.file_size',
  [UNSUPPORTED_FILE]: 'errors.unsupported_file',
};

/** A file that the server has from an earlier save. */
export interface StoredFile {
  id: Id;
  attachment_name: string;
  attachment_size?: number | string;
  /** The user has taken it off: the form sends `{ id, _destroy: true }`. */
  _destroy?: boolean;
}

/**
 * The files of a form, each uploaded at once:
 * `<attachment-field group="leave_attachment" [most]="5" [(files)]="files"><h2>Attachments</h2></attachment-field>`.
 * Send the form when `allUploaded(files())`, with each file's `record`. What stands inside is the
 * heading: it goes with the button where the school takes no files.
 *
 * For a button in another place: `<attachment-field #attachments [button]="null" …>`, and there
 * `<ion-button [disabled]="!attachments.mayAttach()" (click)="attachments.attach()">`.
 */
@Component({
  selector: 'attachment-field',
  imports: [AttachmentChip, IonButton, IonIcon, TranslatorPipe],
  template: `
    <ng-content />
    @for (file of kept(); track file.id) {
      <attachment-chip [file]="{ name: file.attachment_name }" (remove)="removeStored(file)" />
    }
    @for (file of files(); track file) {
      <attachment-chip [file]="file" (remove)="remove(file)" (retry)="upload(file)" />
    }
    @if (tooLarge()) {
      <p class="fault" role="alert">
        {{ 'attachment.too_large' | translator: { size: largestText() } }}
      </p>
    }
    @if (isFull()) {
      <p>{{ 'attachment.full' | translator }}</p>
    }
    @if (button(); as text) {
      <ion-button fill="outline" [disabled]="!mayAttach()" (click)="attach()">
        <ion-icon slot="start" name="attach" aria-hidden="true" />
        {{ text | translator }}
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--space-s);
    }
    p {
      margin: 0;
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
    .fault {
      color: var(--ion-color-danger);
    }
    ion-button {
      justify-self: start;
      margin-inline: 0;
      /* In the largest letters, "Attachments" would be wider than a phone. */
      font-size: min(var(--text-m), 7vw);
    }
  `,
  host: {
    '[hidden]': '!school.taken() && !school.asking() && !count()',
    // Keeps the space free, so that nothing below moves when the school says yes.
    '[style.visibility]': 'school.asking() && !count() ? "hidden" : null',
  },
})
export class AttachmentField {
  private readonly provider = inject(FileProvider);
  private readonly uploads = inject(UploadProvider);
  private readonly common = inject(CommonService);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly files = model<readonly AttachmentFile[]>([]);
  /** Files that the server has already; those taken off stay in here, marked. */
  readonly stored = model<readonly StoredFile[]>([]);
  /** What the files belong to, as the school's storage names it. */
  readonly group = input('message_attachment');
  /** Size and types of a single file. */
  readonly limits = input<FileLimits>();
  /** Highest number of files. */
  readonly most = input<number>();
  /** Largest size of all files together, in bytes. The form asks `totalSize` before it sends. */
  readonly largestTotal = input<number>();
  /** Key of the button's text. */
  readonly button = input<string | null>('attachment.attach');

  protected readonly school = schoolTakes(computed(() => ({ groupName: this.group() })));
  /** A second tap would open a second chooser. */
  private readonly choosing = signal(false);
  protected readonly kept = computed(() => this.stored().filter(({ _destroy }) => !_destroy));
  protected readonly count = computed(() => this.kept().length + this.files().length);
  protected readonly isFull = computed(() => this.count() >= (this.most() ?? Infinity));
  protected readonly tooLarge = computed(
    () => totalSize(this.files(), this.stored()) > (this.largestTotal() ?? Infinity),
  );
  private readonly texts = inject(Texts);
  protected readonly largestText = computed(() =>
    formatFileSize(this.largestTotal() ?? 0, this.texts),
  );
  readonly mayAttach = computed(() => this.school.taken() && !this.isFull() && !this.choosing());

  async attach(): Promise<void> {
    this.choosing.set(true);
    try {
      if (!(await this.school.ask())) return;
      const file = await this.provider.chooseFile(this.limits());
      if (!file) return;
      this.files.update((files) => [...files, file]);
      this.upload(file);
      // Where a chat leaves no room for all files, the new one is to be seen.
      afterNextRender(() => (this.element.scrollTop = this.element.scrollHeight), {
        injector: this.injector,
      });
    } catch (error) {
      const fault = error instanceof Error ? FAULT_TEXTS[error.message] : undefined;
      void this.common.presentToast(fault ?? 'errors.error', 2000);
    } finally {
      this.choosing.set(false);
    }
  }

  protected upload(file: AttachmentFile): void {
    // The chip shows how it ended.
    this.uploads.upload2(file, this.group()).catch(() => undefined);
  }

  protected remove(file: AttachmentFile): void {
    file.removed.next();
    this.files.update((files) => files.filter((other) => other !== file));
  }

  protected removeStored(file: StoredFile): void {
    this.stored.update((files) =>
      files.map((other) => (other === file ? { ...file, _destroy: true } : other)),
    );
  }
}

export const allUploaded = (files: readonly AttachmentFile[]): boolean =>
  files.every((file) => file.uploadComplete());

/** Bytes of all files that stay with the form. */
export const totalSize = (
  files: readonly AttachmentFile[],
  stored: readonly StoredFile[] = [],
): number =>
  [
    ...files.map(({ size }) => size),
    ...stored.map((file) => (file._destroy ? 0 : Number(file.attachment_size ?? 0))),
  ].reduce((sum, size) => sum + size, 0);
