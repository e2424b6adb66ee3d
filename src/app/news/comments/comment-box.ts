import { Component, input, model, numberAttribute, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { addIcons } from 'ionicons';
import { send } from 'ionicons/icons';
import { TranslatorPipe } from '../../core/texts/translator.pipe';

addIcons({ send });

/**
 * Where a comment is written: `<comment-box placeholder="x.enter" [(text)]="comment" [sending]="sending()" (send)="add()" />`.
 * The host empties the text once the server has it.
 */
@Component({
  selector: 'comment-box',
  imports: [IonButton, IonIcon, IonTextarea, TranslatorPipe],
  template: `
    <ion-textarea
      autoGrow
      [rows]="rows()"
      [placeholder]="placeholder() | translator"
      [attr.aria-label]="placeholder() | translator"
      [readonly]="sending()"
      [value]="text()"
      (ionInput)="text.set($event.detail.value ?? '')"
    />
    @if (text()) {
      <ion-button
        shape="round"
        [disabled]="sending()"
        [attr.aria-label]="'comments.send' | translator"
        (click)="send.emit()"
      >
        <ion-icon slot="icon-only" name="send" flipRtl />
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: end;
      gap: var(--space-s);
    }
    ion-button {
      flex: none;
      width: var(--touch);
      margin-block: var(--space-m);
      --padding-start: 0;
      --padding-end: 0;
    }
    /* The circle does not grow with the text. */
    ion-icon {
      font-size: 22px;
    }
  `,
})
export class CommentBox {
  /** Key of the text in the empty box. */
  readonly placeholder = input.required<string>();
  readonly rows = input(2, { transform: numberAttribute });
  readonly text = model('');
  readonly sending = input(false);
  readonly send = output();
}
