import { computed, inject, linkedSignal, signal } from '@angular/core';
import { map, Observable } from 'rxjs';
import { today } from '../../core/dates/today';
import { load, Loaded } from '../../core/loading/load';
import { assertSuccessFlag, Reply } from '../../core/http/reply';
import { DatePicker } from '../../core/ui/date-picker';
import { Query } from '../admin-reports.provider';
import { GraphData } from '../charts';
import { knownCodes, withList } from '../failures';
import { DateRange, isWhole, lastDays, rangeOf, rangeQuestion } from '../ranges';

/** Stands for the school's own year, which the server knows. */
const YEAR = 365;
export const CUSTOM = -1;
export const CHIPS = [7, 30, 90, YEAR, CUSTOM];

interface Figures<Totals> {
  totals?: Totals;
  graph?: GraphData;
  year?: DateRange;
}

interface Options<Answer, Totals> {
  stream: (query: Query) => Observable<Answer>;
  read: (reply: Answer) => Figures<Totals>;
  /** What narrows the figures beside the days. */
  narrowedBy?: () => Query;
  /** Loaded beside them. */
  list?: Loaded<unknown>;
  /** Who opens the picker again finds his last range, even if he has cancelled since. */
  keepsRange?: boolean;
}

/** The figures of a range of days, which five chips choose; the last one asks for it. */
export class RangeFigures<Answer extends Reply, Totals> {
  private readonly dates = inject(DatePicker);
  private readonly choice = signal<{ chip: number; range?: DateRange }>({ chip: YEAR });
  private readonly picking = signal(false);
  private pickedBefore = '';

  /** The one that is marked. */
  readonly chip = computed(() => (this.picking() ? CUSTOM : this.choice().chip));
  readonly query = computed((): Query => {
    const { chip, range } = this.choice();
    return { ...(range ?? { date_range: chip }), ...this.options.narrowedBy?.() };
  });
  // With the day, "7 days" moves on.
  readonly figures = withList(
    () => this.options.list,
    load({
      params: () => ({ query: this.query(), day: today() }),
      stream: ({ query }) =>
        this.options.stream(query).pipe(map(assertSuccessFlag), map(this.options.read)),
      ...knownCodes,
    }),
  );
  /** It stays known while other figures are on their way. */
  private readonly year = linkedSignal<DateRange | undefined, DateRange | undefined>({
    source: () => this.figures.value()?.year,
    computation: (year, former) => year ?? former?.value,
  });
  /** The days that the figures are of, as soon as both are known. */
  readonly range = computed(() => {
    const { chip, range } = this.choice();
    const days = range ?? (chip === YEAR ? this.year() : lastDays(chip, new Date(today())));
    return isWhole(days) ? days : undefined;
  });

  constructor(private readonly options: Options<Answer, Totals>) {}

  async choose(chip: number): Promise<void> {
    if (chip !== CUSTOM) return this.choice.set({ chip });
    this.picking.set(true);
    const days = await this.dates.pick({ ...rangeQuestion(), value: this.pickedBefore });
    this.picking.set(false);
    if (days || !this.options.keepsRange) this.pickedBefore = days ?? '';
    if (days) this.choice.set({ chip, range: rangeOf(days) });
  }
}
