import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { attach, closeCircle, refresh } from 'ionicons/icons';
import { TranslatorPipe } from '../texts/translator.pipe';
import { AttachmentFile } from './attachment-file';

addIcons({ attach, closeCircle, refresh });

/** One attached file: its name, how far its upload is, and what can be done with it. */
@Component({
  selector: 'attachment-chip',
  imports: [IonIcon, TranslatorPipe],
  templateUrl: './attachment-chip.html',
  styleUrl: './attachment-chip.css',
  host: { '[class.failed]': 'file().isCanceled()' },
})
export class AttachmentChip {
  readonly file = input.required<AttachmentFile>();
  readonly showRemove = input(true);
  readonly remove = output<AttachmentFile>();
  readonly retry = output<AttachmentFile>();

  /** The last characters of a long name always show: they tell more than its middle. */
  readonly nameParts = computed(() => {
    const { name } = this.file();
    // Arabic letters join, so a word must not be cut.
    const end = /[\p{Script=Arabic}]*.{0,8}$/su.exec(name)![0];
    return { start: name.slice(0, -end.length), end };
  });
}
