/*
 * Displays one payment as a heading, extra lines from the parent and an amount, with an optional
 * button for the receipt. It doesn't fetch the file: a click only emits download, and the parent
 * does the rest.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { downloadOutline } from 'ionicons/icons';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/**
 * A payment with a button for its receipt. Each `div` inside adds a line:
 * `<receipt-row [heading]="…" [amount]="…" (download)="…"><div>…</div></receipt-row>`
 */
@Component({
  selector: 'receipt-row',
  imports: [IonButton, IonIcon, TranslatorPipe],
  template: `
    <div class="facts">
      <h3>{{ heading() }}</h3>
      <ng-content />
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
      border-top: 1px solid var(--line);
    }
    .facts {
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
    h3 {
      margin: 0;
      font-size: inherit;
      color: var(--ink);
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
  /**
   * Shown as it is, so the parent must format it. The bdi element keeps its text direction apart
   * from the text around it.
   */
  readonly amount = input.required<string>();
  /**
   * False by default, so a parent must set it for the button to appear.
   */
  readonly hasFile = input(false);
  readonly download = output();
  /**
   * The template can only reach members of the class, so the imported icon needs a field.
   */
  readonly downloadOutline = downloadOutline;
}
