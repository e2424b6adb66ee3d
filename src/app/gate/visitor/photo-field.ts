import { Component, inject, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { cameraOutline } from 'ionicons/icons';
import { CommonService } from '../../core/feedback/common.service';
import { AttachmentChip } from '../../core/files/attachment-chip';
import { AttachmentFile, expectedFile } from '../../core/files/attachment-file';
import { FileProvider } from '../../core/files/file.provider';
import { UploadProvider } from '../../core/files/upload.provider';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { OwnField, ownField } from '../../core/ui/plain-form';
import { ValueBox } from '../forms/value-box';

/** A photo from the camera. The upload starts immediately. */
@Component({
  selector: 'photo-field',
  imports: [AttachmentChip, IonButton, IonIcon, TranslatorPipe, ValueBox],
  providers: [ownField(() => PhotoField)],
  template: `
    <value-box [label]="label()" [error]="errorText()">
      @if (value(); as file) {
        <attachment-chip [file]="file" (remove)="remove()" (retry)="upload(file)" />
      }
      <ion-button
        slot="end"
        fill="clear"
        [attr.aria-label]="'user_visit.take_photo' | translator"
        [disabled]="!!value()?.isExpected"
        (click)="getPicture()"
      >
        <ion-icon slot="icon-only" [icon]="cameraOutline" />
      </ion-button>
    </value-box>
  `,
  styles: `
    attachment-chip {
      padding-inline-start: 0;
      border-color: transparent;
    }
  `,
})
export class PhotoField implements OwnField<AttachmentFile | null> {
  private readonly files = inject(FileProvider);
  private readonly uploads = inject(UploadProvider);
  private readonly common = inject(CommonService);

  readonly value = model<AttachmentFile | null>(null);
  readonly label = input('');
  /** Called on a tap. Tells whether the school accepts photos. */
  readonly ask = input.required<() => Promise<boolean>>();
  readonly errorText = model<string>();
  readonly touch = output();
  protected readonly cameraOutline = cameraOutline;

  protected async getPicture(): Promise<void> {
    if (!(await this.ask()()) || this.value()?.isExpected) return;
    const photoBefore = this.value();
    const expected = expectedFile();
    this.value.set(expected);
    try {
      const photo = await this.files.takePhoto();
      // The user may have removed the expected photo.
      if (!photo || this.value() !== expected) return;
      photoBefore?.removed.next();
      this.value.set(photo);
      this.upload(photo);
    } catch {
      void this.common.presentToast('user_visit.no_camera', 4000);
    } finally {
      if (this.value() === expected) this.value.set(photoBefore);
    }
  }

  protected remove(): void {
    this.value()?.removed.next();
    this.value.set(null);
  }

  protected upload(photo: AttachmentFile): void {
    this.uploads.upload2(photo).catch(() => this.touch.emit());
  }
}
