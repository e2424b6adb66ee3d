import { Component, inject, input, model, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CommonService } from '../feedback/common.service';
import { TranslatorPipe } from '../texts/translator.pipe';
import { AttachmentChip } from './attachment-chip';
import { AttachmentFile } from './attachment-file';
import { FILE_IS_TOO_LARGE, FileLimits, FileProvider, UNSUPPORTED_FILE } from './file.provider';
import { ShowIfS3Enabled } from './show-if-s3-enabled';
import { UploadProvider } from './upload.provider';

const FAULT_TEXTS: Record<string, string> = {
  [FILE_IS_TOO_LARGE]: 'errors.file_size',
  [UNSUPPORTED_FILE]: 'errors.unsupported_file',
};

/**
 * The files of a form: `<attachment-field group="leave_attachment" [(files)]="files" />`. Each is
 * uploaded at once; send the form when `allUploaded(files())`, with each file's `record`.
 */
@Component({
  selector: 'attachment-field',
  imports: [AttachmentChip, IonButton, IonIcon, ShowIfS3Enabled, TranslatorPipe],
  template: `
    @for (file of files(); track file) {
      <attachment-chip [file]="file" (remove)="remove(file)" (retry)="upload(file)" />
    }
    <ion-button
      fill="outline"
      show-if-s3-enabled
      [s3PolicyConfig]="{ groupName: group() }"
      [disabled]="choosing()"
      (click)="attach()"
    >
      <ion-icon slot="start" name="attach" aria-hidden="true" />
      {{ 'attachment.attach' | translator }}
    </ion-button>
  `,
  styles: ':host { display: grid; gap: var(--space-s) }',
})
export class AttachmentField {
  private readonly provider = inject(FileProvider);
  private readonly uploads = inject(UploadProvider);
  private readonly common = inject(CommonService);

  readonly files = model<readonly AttachmentFile[]>([]);
  /** What the files belong to, as the school's storage names it. */
  readonly group = input('message_attachment');
  readonly limits = input<FileLimits>();
  /** A second tap would open a second chooser. */
  protected readonly choosing = signal(false);

  protected async attach(): Promise<void> {
    this.choosing.set(true);
    try {
      const file = await this.provider.chooseFile(this.limits());
      if (!file) return;
      this.files.update((files) => [...files, file]);
      this.upload(file);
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
}

export const allUploaded = (files: readonly AttachmentFile[]): boolean =>
  files.every((file) => file.uploadComplete());
