import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { newspaperOutline, trendingUpOutline } from 'ionicons/icons';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { Reply } from '../../core/http/reply';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { ReportFailed } from '../failures';
import { DateRange } from '../ranges';
import { ChartStyle, RangeChart } from './range-chart';
import { CHIPS, CUSTOM, RangeFigures } from './range-figures';

/** How one card differs from the others. */
export interface CardStyle extends ChartStyle {
  /** The keys of the texts on its chips, in their order, and of the way to the report. */
  chips: string[];
  reports: string;
  /** Stands where no day has figures. */
  empty: string;
  datePattern: string;
}

/** Figures over a range of days: chips, what stands inside, days and chart. */
@Component({
  selector: 'chart-card',
  imports: [CustomDateFormatPipe, EmptyState, IonIcon, RangeChart, ReportFailed, TranslatorPipe],
  templateUrl: './chart-card.html',
  styleUrl: './chart-card.css',
})
export class ChartCard {
  readonly source = input.required<RangeFigures<Reply, unknown>>();
  readonly look = input.required<CardStyle>();
  /** Before the days. */
  readonly lead = input('');
  /** The report needs no days to be there. */
  readonly opensAtOnce = input(false);
  readonly openReports = output<DateRange | undefined>();

  readonly chips = CHIPS;
  readonly CUSTOM = CUSTOM;
  readonly icons = { newspaperOutline, trendingUpOutline };
}
