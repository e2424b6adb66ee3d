import { Component, input, signal, WritableSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { Dialog } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Faulty } from '../../core/ui/faulty';

/** Asks for remarks or a reason. Closes with the text, or with nothing if cancelled. */
@Component({
  selector: 'page-remarks-popover',
  imports: [Faulty, IonButton, IonTextarea, TranslatorPipe],
  host: { class: 'dialog' },
  styleUrl: '../../core/ui/dialog.css',
  template: `
    <h2>{{ title() | translator }}</h2>
    <ion-textarea
      autoGrow
      [rows]="3"
      [faulty]="isEmpty()"
      [attr.aria-label]="title() | translator"
      [errorText]="'remarks_popover.required.' | translator"
      [value]="text()()"
      (ionInput)="text().set($event.detail.value ?? '')"
      (ionFocus)="isEmpty.set(false)"
    />
    <footer>
      <ion-button fill="clear" (click)="dialog.close()">
        {{ 'remarks_popover.cancel' | translator }}
      </ion-button>
      <ion-button (click)="dismissWithData()">
        {{ 'remarks_popover.submit' | translator }}
      </ion-button>
    </footer>
  `,
})
export class RemarksPopoverPage {
  readonly dialog = new Dialog<string>();
  /** The key of the heading. */
  readonly title = input.required<string>();
  readonly inputRequired = input(false);
  /** Owned by the page, so that the text is kept if the user cancels or the request fails. */
  readonly text = input.required<WritableSignal<string>>();
  readonly isEmpty = signal(false);

  dismissWithData(): void {
    if (this.inputRequired() && !this.text()().trim()) this.isEmpty.set(true);
    else this.dialog.close(this.text()());
  }
}
