import { Component, computed, input, model, numberAttribute, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { addIcons } from 'ionicons';
import { send } from 'ionicons/icons';
import { TranslatorPipe } from '../texts/translator.pipe';

addIcons({ send });

/**
 * The text field for a comment or a message. It grows up to three lines.
 * `<comment-box placeholder="x.enter" [(text)]="comment" [sending]="sending()" (send)="add()" />`
 * `[sending]` locks the field, because the page empties it only when the server has the comment. A page
 * that empties it as soon as it sends, like the chat, leaves `[sending]` out: the user can go on typing.
 *
 * The send button appears with the first letter. With `[maySend]`, it always shows and is enabled by
 * that input, for pages that can also send files. An `<attachment-field>` inside shows above the text
 * field, any other element before it.
 */
@Component({
  selector: 'comment-box',
  imports: [IonButton, IonIcon, IonSpinner, IonTextarea, TranslatorPipe],
  template: `
    <ng-content select="attachment-field" />
    <div (mousedown)="keepFocus($event)">
      <ng-content />
      <ion-textarea
        autoGrow
        [rows]="rows()"
        [placeholder]="placeholder() | translator"
        [style.--hint]="text() ? null : quoted(placeholder() | translator)"
        [attr.aria-label]="placeholder() | translator"
        [readonly]="sending()"
        [value]="text()"
        (ionInput)="text.set($event.detail.value ?? '')"
      />
      @if (text() || maySend() !== undefined) {
        <ion-button
          shape="round"
          [fill]="ready() ? 'solid' : 'clear'"
          [disabled]="!ready() || sending()"
          [attr.aria-label]="'comments.send' | translator"
          (mousedown)="$event.preventDefault()"
          (click)="send.emit()"
        >
          @if (sending()) {
            <ion-spinner slot="icon-only" name="crescent" />
          } @else {
            <ion-icon slot="icon-only" name="send" flipRtl />
          }
        </ion-button>
      }
    </div>
  `,
  host: { '[class.unsaved]': '!!text()' },
  styleUrl: './comment-box.css',
})
export class CommentBox {
  /** Key of the text that shows in the empty field. */
  readonly placeholder = input.required<string>();
  readonly rows = input(1, { transform: numberAttribute });
  readonly text = model('');
  readonly sending = input(false);
  readonly maySend = input<boolean>();
  readonly send = output();

  /** Quotes the text for CSS. */
  protected readonly quoted = (text: string) => JSON.stringify(text);
  protected readonly ready = computed(() => this.maySend() ?? !!this.text());

  /** A tap on the disabled button reaches the element around it. It must not close the phone's keyboard. */
  protected keepFocus(tap: Event): void {
    if (tap.target === tap.currentTarget) tap.preventDefault();
  }
}
