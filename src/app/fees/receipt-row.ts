import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { downloadOutline } from 'ionicons/icons';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/** A payment with its receipt: `<receipt-row [heading]="…" [lines]="[…]" [amount]="…" (download)="…" />`. */
@Component({
  selector: 'receipt-row',
  imports: [IonButton, IonIcon, TranslatorPipe],
  template: `
    <div>
      <h3>{{ heading() }}</h3>
      @for (line of lines(); track $index) {
        <p>{{ line }}</p>
      }
    </div>
    <div class="amount">
      <bdi>{{ amount() }}</bdi>
      @if (hasFile()) {
        <ion-button fill="clear" (click)="download.emit()">
          <ion-icon slot="start" [icon]="downloadOutline" aria-hidden="true" />
          {{ 'fees_details.receipt' | translator }}
        </ion-button>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      padding-block: var(--space-s);
    }
    :host + :host {
      border-top: 1px solid var(--line);
    }
    h3,
    p {
      margin: 0;
      font-size: var(--text-s);
    }
    p {
      color: var(--text-quiet);
    }
    .amount {
      margin-inline-start: auto;
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
      font-weight: 650;
      text-align: end;
    }
    ion-button {
      display: block;
      margin: 0;
      margin-inline-end: -12px;
      font-size: var(--text-s);
    }
  `,
})
export class ReceiptRow {
  readonly heading = input.required<string>();
  readonly lines = input.required<string[]>();
  readonly amount = input.required<string>();
  readonly hasFile = input(false);
  readonly download = output();
  readonly downloadOutline = downloadOutline;
}
