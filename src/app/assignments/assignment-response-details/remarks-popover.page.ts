import { Component, inject, input, signal, WritableSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { PopoverController } from '@ionic/angular/popover-controller';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Faulty } from '../../core/ui/faulty';

/** Asks for remarks or a reason. Closes with the text, or with nothing. */
@Component({
  selector: 'page-remarks-popover',
  imports: [Faulty, IonButton, IonTextarea, TranslatorPipe],
  providers: [PopoverController],
  template: `
    <ion-textarea
      labelPlacement="stacked"
      autoGrow
      [rows]="3"
      [faulty]="isEmpty()"
      [label]="title() | translator"
      [errorText]="'remarks_popover.required.' | translator"
      [value]="text()()"
      (ionInput)="text().set($event.detail.value ?? '')"
      (ionFocus)="isEmpty.set(false)"
    />
    <ion-button fill="clear" (click)="popovers.dismiss()">
      {{ 'remarks_popover.cancel' | translator }}
    </ion-button>
    <ion-button (click)="dismissWithData()">{{ 'remarks_popover.submit' | translator }}</ion-button>
  `,
  styles: `
    :host {
      display: block;
      padding: 0 var(--space-m) var(--space-s);
      text-align: end;
    }
    ion-textarea {
      text-align: start;
    }
  `,
})
export class RemarksPopoverPage {
  readonly popovers = inject(PopoverController);
  /** Key of the label. */
  readonly title = input.required<string>();
  readonly inputRequired = input(false);
  /** It stays with the page: who backs out, or whose request fails, finds it again. */
  readonly text = input.required<WritableSignal<string>>();
  readonly isEmpty = signal(false);

  dismissWithData(): void {
    if (this.inputRequired() && !this.text()().trim()) return this.isEmpty.set(true);
    void this.popovers.dismiss(this.text()());
  }
}
