import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { assertSuccessFlag } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { AdminReportsProvider } from '../admin-reports.provider';
import { inServersWords } from '../failures';
import { entriesOf, FilterList } from './admissions';

/** One choice of the admissions filter, from a list that the server has. */
@Component({
  selector: 'filter-list',
  imports: [IonSelect, IonSelectOption, RenewalFailed, TranslatorPipe],
  template: `
    @if (entries.value()?.length) {
      <ion-select
        labelPlacement="stacked"
        [interfaceOptions]="{ header: list().label | translator }"
        [okText]="'alert.btn_ok' | translator"
        [cancelText]="'alert.btn_cancel' | translator"
        [value]="result() ?? 0"
        (ionChange)="chosen.set($event.detail.value || undefined)"
      >
        <div slot="label">{{ list().label | translator }}</div>
        <ion-select-option [value]="0">{{ 'filter.select' | translator }}</ion-select-option>
        @for (entry of entries.value(); track entry.id) {
          <ion-select-option [value]="entry.id">{{ entry.name }}</ion-select-option>
        }
      </ion-select>
    } @else if (entries.error()) {
      <p>{{ list().label | translator }}</p>
      <renewal-failed (retry)="entries.reload()" />
    }
  `,
})
export class FilterListField {
  private readonly adminReports = inject(AdminReportsProvider);
  readonly list = input.required<FilterList>();
  /** Of the entries, where they differ by it. */
  readonly year = input<Id>();
  /** What is in force, and for which year. */
  readonly current = input<Id>();
  readonly currentYear = input<Id>();

  readonly entries = load({
    params: () => ({ path: this.list().path, year: this.year() }),
    stream: ({ path, year }) =>
      this.adminReports.filterList(path, year).pipe(map(assertSuccessFlag), map(entriesOf)),
    ...inServersWords,
  });
  readonly chosen = linkedSignal(() => this.current());
  /** Only what the list holds can be applied. While nobody knows, what is in force stays. */
  readonly result = computed(() => {
    const entries = this.entries.value();
    const isKnown = entries
      ? entries.some(({ id }) => id === this.chosen())
      : this.year() === this.currentYear();
    return isKnown ? this.chosen() : undefined;
  });
}
