import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  model,
  OnDestroy,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CommonService } from '../feedback/common.service';
import { Id } from '../models/model';
import { Texts } from '../texts/texts.service';
import { TranslatorPipe } from '../texts/translator.pipe';
import { AttachmentChip } from './attachment-chip';
import { AttachmentFile, expectedFile } from './attachment-file';
import { formatFileSize } from './file-size';
import { FILE_IS_TOO_LARGE, FileLimits, FileProvider, UNSUPPORTED_FILE } from './file.provider';
import { schoolAccepts } from './school-accepts';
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
  /** The user has removed the file. The form sends `{ id, _destroy: true }`. */
  _destroy?: boolean;
}

/**
 * Lets the user attach files to a form, and uploads each file at once:
 * `<attachment-field group="leave_attachment" [most]="5" [(files)]="files"><h2>Attachments</h2></attachment-field>`.
 * When `allUploaded(files())`, send the form with each file's `record`. The content of the element is its
 * heading. If the school accepts no files, the whole element is hidden.
 *
 * To put the button in another place, write `<attachment-field #attachments [button]="null" …>`, and there
 * `<ion-button [disabled]="!attachments.mayAttach()" (click)="attachments.attach()">`.
 */
@Component({
  selector: 'attachment-field',
  imports: [AttachmentChip, IonButton, IonIcon, TranslatorPipe],
  template: `
    <ng-content />
    @for (file of remainingFiles(); track file.id) {
      <attachment-chip [file]="{ name: file.attachment_name }" (remove)="removeStored(file)" />
    }
    @for (file of files(); track $index) {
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
      /* With the largest text size, "Attachments" would be wider than a phone. */
      font-size: min(var(--text-m), 7vw);
    }
  `,
  host: {
    '[hidden]': '!school.accepted() && !school.isLoading() && !count()',
    // Reserves the space, so that nothing below moves when the school accepts files.
    '[style.visibility]': 'school.isLoading() && !count() ? "hidden" : null',
  },
})
export class AttachmentField implements OnDestroy {
  private readonly provider = inject(FileProvider);
  private readonly uploads = inject(UploadProvider);
  private readonly common = inject(CommonService);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly files = model<readonly AttachmentFile[]>([]);
  /** Files that the server already has. Removed files stay in this list, with `_destroy`. */
  readonly stored = model<readonly StoredFile[]>([]);
  /** The server's name for what the files belong to. */
  readonly group = input('message_attachment');
  /** The size and types that are allowed for a single file. */
  readonly limits = input<FileLimits>();
  /** The highest number of files. */
  readonly most = input<number>();
  /** The largest size of all files together, in bytes. The form must check `totalSize` before it is sent. */
  readonly largestTotal = input<number>();
  /** The key of the button's text. */
  readonly button = input<string | null>('attachment.attach');

  protected readonly school = schoolAccepts(computed(() => ({ groupName: this.group() })));
  /** Disables the button: a second tap would open a second file chooser. */
  private readonly isChoosing = computed(() => this.files().some(isAwaited));
  protected readonly remainingFiles = computed(() =>
    this.stored().filter(({ _destroy }) => !_destroy),
  );
  protected readonly count = computed(() => this.remainingFiles().length + this.files().length);
  protected readonly isFull = computed(() => this.count() >= (this.most() ?? Infinity));
  protected readonly tooLarge = computed(
    () => totalSize(this.files(), this.stored()) > (this.largestTotal() ?? Infinity),
  );
  private readonly texts = inject(Texts);
  protected readonly largestText = computed(() =>
    formatFileSize(this.largestTotal() ?? 0, this.texts),
  );
  readonly mayAttach = computed(
    () => this.school.accepted() && !this.isFull() && !this.isChoosing(),
  );

  async attach(): Promise<void> {
    const expected = expectedFile();
    /** False if the user has removed the expected file or closed the form. */
    const isWanted = () => this.files().includes(expected) && isAwaited(expected);
    this.files.update((files) => [...files, expected]);
    // A chat may not have room for all files. Scroll to the new one.
    afterNextRender(() => (this.element.scrollTop = this.element.scrollHeight), {
      injector: this.injector,
    });
    try {
      if (!(await this.school.ask()) || !isWanted()) return;
      const file = await this.provider.chooseFile(this.limits());
      if (!file || !isWanted()) return;
      this.files.update((files) => files.map((other) => (other === expected ? file : other)));
      this.upload(file);
    } catch (error) {
      if (!isWanted()) return;
      const fault = error instanceof Error ? FAULT_TEXTS[error.message] : undefined;
      void this.common.presentToast(fault ?? 'errors.error', 2000);
    } finally {
      if (isWanted()) this.remove(expected);
    }
  }

  /** A draft can keep the files after the form has closed. There, the expected file shows as failed. */
  ngOnDestroy(): void {
    this.files()
      .filter(isAwaited)
      .forEach((file) => file.isCanceled.set(true));
  }

  protected upload(file: AttachmentFile): void {
    // The chip shows a failure.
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

const isAwaited = (file: AttachmentFile) => file.isExpected && !file.isCanceled();

/** Whether a form can be sent: no upload is in flight, and none has failed. */
export const allUploaded = (files: readonly AttachmentFile[]): boolean =>
  files.every((file) => file.uploadComplete());

/** The size of all files that the user has not removed, in bytes. */
export const totalSize = (
  files: readonly AttachmentFile[],
  stored: readonly StoredFile[] = [],
): number =>
  [
    ...files.map(({ size }) => size),
    ...stored.map((file) => (file._destroy ? 0 : Number(file.attachment_size ?? 0))),
  ].reduce((sum, size) => sum + size, 0);
