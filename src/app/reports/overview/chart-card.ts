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
import { RenewalFailed } from '../../core/loading/renewal-failed';

/** The texts and the chart style of a card. */
export interface CardStyle extends ChartStyle {
  /** The text keys of the chips, and of the button that opens the report. */
  chips: string[];
  reports: string;
  /** The text key for a chart without any amounts. */
  empty: string;
  datePattern: string;
}

/** Shows the figures of a range of days: chips, the content of the element, the days and a chart. */
@Component({
  selector: 'chart-card',
  imports: [
    CustomDateFormatPipe,
    EmptyState,
    IonIcon,
    RangeChart,
    RenewalFailed,
    ReportFailed,
    TranslatorPipe,
  ],
  templateUrl: './chart-card.html',
  styleUrl: './chart-card.css',
})
export class ChartCard {
  readonly source = input.required<RangeFigures<Reply, unknown>>();
  readonly look = input.required<CardStyle>();
  /** The text before the days. */
  readonly prefix = input('');
  /** By default, the button that opens the report waits until the days are known. */
  readonly canOpenReports = input<boolean>();
  readonly openReports = output<DateRange | undefined>();

  readonly chips = CHIPS;
  readonly CUSTOM = CUSTOM;
  readonly icons = { newspaperOutline, trendingUpOutline };
}
