/*
 * Lets the user edit a copy of the applied choice for one tab, and hands back a new choice on
 * Apply. `LISTS` says which fields to draw; the drawn fields are read back through `viewChildren`,
 * and their valid results form `chosen`. The year in `chosen` then decides whether further lists
 * appear, so data goes round through the template: lists, fields, chosen, year, and lists again.
 */
import { Component, computed, inject, input, linkedSignal, viewChildren } from '@angular/core';
import { Dialog } from '../../core/feedback/modals';
import { LoadEnd } from '../../core/loading/load-end';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { FilterFrame } from '../../core/ui/filter-frame';
import { RangeField } from '../range-field';
import { DateRange } from '../ranges';
import { AdmissionsFilter, LISTS, Tab, YEAR_KEY } from './admissions';
import { FilterListField } from './filter-list';

/**
 * The report compares `range` by reference, so equal days in two objects count as different
 * ranges.
 */
export interface AdmissionsChoice {
  range: DateRange;
  filter: AdmissionsFilter;
}

/** The filter for a tab of the admission report. Closes with the choice, or with undefined if cancelled. */
@Component({
  selector: 'page-admissions-filter',
  imports: [FilterFrame, FilterListField, LoadEnd, RangeField, TranslatorPipe],
  template: `
    <filter-frame [canApply]="!isChecking()" (apply)="dialog.close(result())" (clear)="clear()">
      <range-field
        pattern="DD/MM/YYYY"
        [label]="'filter.date' | translator"
        [range]="range()"
        (rangeChange)="range.set($event!)"
      />
      @for (list of lists(); track list.key) {
        <filter-list
          [list]="list"
          [year]="list.ofYear && year()"
          [current]="filter()[list.key]"
          [currentYear]="list.ofYear && filter()[YEAR_KEY]"
        />
      }
      <load-end [of]="loads()" [quiet]="failedLists()" />
    </filter-frame>
  `,
})
export class AdmissionsFilterPage {
  private readonly texts = inject(Texts);
  readonly dialog = new Dialog<AdmissionsChoice>();
  readonly type = input.required<Tab>();
  readonly current = input.required<AdmissionsChoice>();
  /** The days when the report opened. */
  readonly defaultRange = input.required<DateRange>();
  /**
   * A template can read only members of its class, so the constant needs one.
   */
  readonly YEAR_KEY = YEAR_KEY;

  readonly range = linkedSignal(() => this.current().range);
  /** The initial choices in the lists. */
  readonly filter = linkedSignal(() => this.current().filter);
  private readonly fields = viewChildren(FilterListField);
  readonly loads = computed(() => this.fields().map(({ entries }) => entries));
  /**
   * Blocks Apply while a loading list may still confirm a choice, because `result` would leave
   * that choice out.
   */
  readonly isChecking = computed(() => this.fields().some((field) => field.isChecking()));
  /**
   * A field without a valid result adds no key, so the request gets no parameter for it.
   */
  private readonly chosen = computed((): AdmissionsFilter =>
    Object.fromEntries(
      this.fields().flatMap((field) => {
        const id = field.result();
        return id === undefined ? [] : [[field.list().key, id]];
      }),
    ),
  );
  readonly year = computed(() => this.chosen()[YEAR_KEY]);
  /**
   * Example for enquiries with the applied year 3: at first no field exists, so `year` is
   * undefined and the courses are hidden. Once the year field is drawn, its result is 3 and the
   * courses appear.
   */
  readonly lists = computed(() =>
    LISTS[this.type()].filter(({ ofYear }) => ofYear !== 'chosen' || this.year() !== undefined),
  );
  /** The names of the lists that failed to load. */
  readonly failedLists = computed(() =>
    this.lists()
      .filter((_, index) => this.loads()[index]?.error())
      .map(({ label }) => this.texts.get(label))
      .join(this.texts.get('common.comma')),
  );
  readonly result = computed((): AdmissionsChoice => ({
    range: this.range(),
    filter: this.chosen(),
  }));

  clear(): void {
    this.range.set(this.defaultRange());
    this.filter.set({});
    // Emptying `filter` is not enough: a choice that was never applied isn't in it, so the inputs
    // of that field don't change and the choice would stay.
    this.fields().forEach((field) => field.clear());
  }
}
