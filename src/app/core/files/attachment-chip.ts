import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { attach, closeCircle, refresh } from 'ionicons/icons';
import { Texts } from '../texts/texts.service';
import { TranslatorPipe } from '../texts/translator.pipe';
import { AttachmentFile } from './attachment-file';
import { plainName } from './download';

addIcons({ attach, closeCircle, refresh });

/**
 * An attached file: its name, the progress of its upload, and buttons to remove it and to retry. For a list
 * of files with a button to attach more, use `<attachment-field>`.
 */
@Component({
  selector: 'attachment-chip',
  imports: [IonIcon, IonSpinner, TranslatorPipe],
  templateUrl: './attachment-chip.html',
  styleUrl: './attachment-chip.css',
  host: { '[class.failed]': 'failed()' },
})
export class AttachmentChip {
  /** For a file that the server already has, only the name. */
  readonly file = input.required<AttachmentFile | { name: string }>();
  readonly showRemove = input(true);
  readonly remove = output();
  readonly retry = output();

  private readonly texts = inject(Texts);
  private readonly upload = computed(() => {
    const file = this.file();
    return file instanceof AttachmentFile ? file : undefined;
  });
  protected readonly isExpected = computed(() => !!this.upload()?.isExpected);
  protected readonly failed = computed(() => !!this.upload()?.isCanceled());
  /** The percentage that has been sent, or null if no upload is in flight. */
  protected readonly progress = computed(() => {
    const upload = this.upload();
    return upload && !upload.uploadComplete() && !this.failed() ? upload.uploadProgress() : null;
  });

  /** The end of a long name is always visible, because it says more than the middle. */
  readonly nameParts = computed(() => {
    const name = this.isExpected() ? this.texts.get('loader.loading') : plainName(this.file().name);
    // Arabic letters are connected, so the cut must not be within a word.
    const end = /[\p{Script=Arabic}]*.{0,8}$/su.exec(name)![0];
    // A start of two or three letters has no room for an ellipsis.
    if (name.length - end.length < 4) return { start: '', end: name };
    return { start: name.slice(0, -end.length), end };
  });
}
