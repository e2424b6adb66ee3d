import { Component, inject, input, model } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { cameraOutline } from 'ionicons/icons';
import { CommonService } from '../../core/feedback/common.service';
import { AttachmentChip } from '../../core/files/attachment-chip';
import { AttachmentFile } from '../../core/files/attachment-file';
import { FileProvider } from '../../core/files/file.provider';
import { UploadProvider } from '../../core/files/upload.provider';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ValueBox } from '../forms/value-box';

/** A photo from the camera, uploaded at once. */
@Component({
  selector: 'photo-field',
  imports: [AttachmentChip, IonButton, IonIcon, TranslatorPipe, ValueBox],
  template: `
    <value-box [label]="label()" [mandatory]="mandatory()" [error]="error()">
      @if (photo(); as file) {
        <attachment-chip [file]="file" (remove)="keep(null)" (retry)="upload(file)" />
      }
      <ion-button
        slot="end"
        fill="clear"
        [attr.aria-label]="'user_visit.take_photo' | translator"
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
export class PhotoField {
  private readonly files = inject(FileProvider);
  private readonly uploads = inject(UploadProvider);
  private readonly common = inject(CommonService);

  readonly photo = model<AttachmentFile | null>(null);
  readonly label = input('');
  readonly mandatory = input(false);
  readonly error = input<string>();
  protected readonly cameraOutline = cameraOutline;

  protected async getPicture(): Promise<void> {
    try {
      const photo = await this.files.takePhoto();
      if (!photo) return;
      this.keep(photo);
      this.upload(photo);
    } catch {
      void this.common.presentToast('user_visit.no_camera', 4000);
    }
  }

  protected keep(photo: AttachmentFile | null): void {
    this.photo()?.removed.next();
    this.photo.set(photo);
  }

  protected upload(photo: AttachmentFile): void {
    // The chip shows how it ended.
    this.uploads.upload2(photo).catch(() => undefined);
  }
}
