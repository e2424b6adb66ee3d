/*
 * Hands back two days joined by a slash, the form that `GateList` splits again for its requests.
 * The choice stays in this dialog until Apply closes it with the text; Cancel closes it with
 * undefined.
 */
import { Component, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Dialog } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { DaysFields } from '../days-fields';

/** Asks for a range of days. Closes with a text like "2026-12-01/2026-12-21", or with undefined. */
@Component({
  selector: 'page-filter-modal',
  imports: [DaysFields, IonButton, TranslatorPipe],
  host: { class: 'dialog' },
  styleUrl: '../../core/ui/dialog.css',
  template: `
    <h2>{{ 'filter_modal.title' | translator }}</h2>
    <days-fields [(from)]="from" [(to)]="to" />
    <footer>
      <ion-button fill="clear" (click)="dialog.close()">
        {{ 'alert.btn_cancel' | translator }}
      </ion-button>
      <ion-button [disabled]="!from() || !to()" (click)="dialog.close(from() + '/' + to())">
        {{ 'alert.btn_apply' | translator }}
      </ion-button>
    </footer>
  `,
})
export class FilterModalPage {
  readonly dialog = new Dialog<string>();
  readonly days = input('');

  /**
   * Without a filter, `days` is empty: the split gives one empty part, and `to` needs its
   * fallback. Apply then stays disabled until both days are chosen.
   */
  readonly from = linkedSignal(() => this.days().split('/')[0]);
  readonly to = linkedSignal(() => this.days().split('/')[1] ?? '');
}
