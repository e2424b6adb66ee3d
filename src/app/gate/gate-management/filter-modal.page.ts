import { Component, inject, input, linkedSignal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { dayText } from '../../core/dates/dates';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { DateField } from '../../core/ui/date-field';

/** Asks from which day to which a list goes. Closes with both, "/" between them, or with nothing. */
@Component({
  selector: 'page-filter-modal',
  imports: [DateField, IonButton, TranslatorPipe],
  providers: [ModalController],
  host: { class: 'dialog' },
  styleUrl: '../../core/ui/dialog.css',
  template: `
    <h2>{{ 'filter_modal.title' | translator }}</h2>
    <date-field
      [required]="true"
      [label]="'filter_modal.from_date' | translator"
      [latest]="latest"
      [value]="from()"
      (valueChange)="from.set($event)"
    />
    <date-field
      [required]="true"
      [label]="'filter_modal.to_date' | translator"
      [earliest]="from()"
      [latest]="latest"
      [value]="to()"
      (valueChange)="to.set($event)"
    />
    <footer>
      <ion-button fill="clear" (click)="modals.dismiss()">
        {{ 'alert.btn_cancel' | translator }}
      </ion-button>
      <ion-button [disabled]="!from() || !to()" (click)="modals.dismiss(from() + '/' + to())">
        {{ 'alert.btn_apply' | translator }}
      </ion-button>
    </footer>
  `,
})
export class FilterModalPage {
  protected readonly modals = inject(ModalController);
  readonly days = input('');
  readonly latest = dayText(new Date());

  readonly from = linkedSignal(() => this.days().split('/')[0]);
  /** A range that ends before it begins finds nothing, and looks like quiet days. */
  readonly to = linkedSignal<string, string>({
    source: this.from,
    computation: (from, previous) => {
      const to = previous ? previous.value : (this.days().split('/')[1] ?? '');
      return to < from ? '' : to;
    },
  });
}

/** Only the lists can use it: its address leads home. */
export const FilterModalPageModule: Routes = [{ path: '', redirectTo: '/tabs', pathMatch: 'full' }];
