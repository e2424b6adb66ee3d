import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { attach, closeCircle, refresh } from 'ionicons/icons';
import { TranslatorPipe } from '../texts/translator.pipe';
import { AttachmentFile } from './attachment-file';
import { plainName } from './download';

addIcons({ attach, closeCircle, refresh });

/** One attached file: its name, how far its upload is, and what can be done with it. */
@Component({
  selector: 'attachment-chip',
  imports: [IonIcon, IonSpinner, TranslatorPipe],
  templateUrl: './attachment-chip.html',
  styleUrl: './attachment-chip.css',
  host: { '[class.failed]': 'failed()' },
})
export class AttachmentChip {
  /** One that is not uploaded from here has a name, no more. */
  readonly file = input.required<AttachmentFile | { name: string }>();
  readonly showRemove = input(true);
  readonly remove = output();
  readonly retry = output();

  private readonly upload = computed(() => {
    const file = this.file();
    return file instanceof AttachmentFile ? file : undefined;
  });
  protected readonly failed = computed(() => !!this.upload()?.isCanceled());
  /** Percentage that has been sent, while it is. */
  protected readonly progress = computed(() => {
    const upload = this.upload();
    return upload && !upload.uploadComplete() && !this.failed() ? upload.uploadProgress() : null;
  });

  /** The last characters of a long name always show: they tell more than its middle. */
  readonly nameParts = computed(() => {
    const name = plainName(this.file().name);
    // Arabic letters join, so a word must not be cut.
    const end = /[\p{Script=Arabic}]*.{0,8}$/su.exec(name)![0];
    // Two or three letters leave a hole where the dots would be.
    if (name.length - end.length < 4) return { start: '', end: name };
    return { start: name.slice(0, -end.length), end };
  });
}
