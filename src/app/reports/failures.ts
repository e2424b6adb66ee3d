import { Component, computed, input, output } from '@angular/core';
import { trendingUpOutline } from 'ionicons/icons';
import { FailureRules } from '../core/loading/failures.service';
import { Loaded } from '../core/loading/load';
import { reasonOf } from '../core/http/reply';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { EmptyState } from '../core/ui/empty-state';
import { LoadFailed } from '../core/loading/load-failed';

/** There is nothing to count on that day. */
export const NO_FIGURES = 'AttendanceStatisticsQuery::InvalidStatistics';

/** The server can't count, and trying again would not help. */
const CODES: Record<string, string | undefined> = {
  [NO_FIGURES]: 'analytics_and_reports.error.no_table_data',
  'FeeStatisticsQuery::NoFinancialYear': 'analytics_and_reports.error.no_financial_year',
  'TransactionStatisticsQuery::NoFinancialYear': 'analytics_and_reports.error.no_financial_year',
  'ApplicantStatisticsQuery::NoAcademicYear': 'analytics_and_reports.error.no_academic_year',
};

/** For figures: nobody reads these codes. A day without school is no failure. */
export const knownCodes: FailureRules = {
  toast: (reason) => (reason === NO_FIGURES ? null : CODES[reason]),
};

/** For reports that tell what the server says, whatever the status, and stay. */
export const inServersWords: FailureRules = {
  forbidden: 'stay',
  toast: (reason) => CODES[reason] ?? (reason || undefined),
};

/** Tries again for a list beside the figures, too: one tap is for the whole page. */
export const withList = <Figures extends Loaded<unknown>>(
  list: () => Loaded<unknown> | undefined,
  figures: Figures,
): Figures => ({
  ...figures,
  reload: () => {
    figures.reload();
    if (list()?.error()) list()!.reload();
  },
});

/** Of a failure that trying again would not mend. */
export const textOf = (error?: Error): string | undefined => CODES[reasonOf(error) ?? ''];

/** Stands in place of figures that did not come. */
@Component({
  selector: 'report-failed',
  imports: [EmptyState, LoadFailed, TranslatorPipe],
  template: `
    @if (text(); as text) {
      <empty-state [message]="text | translator" [icon]="trendingUpOutline" />
    } @else {
      <load-failed (retry)="retry.emit()" />
    }
  `,
  styles: `
    empty-state {
      min-height: 0;
      padding-block: var(--space-xl);
    }
  `,
})
export class ReportFailed {
  readonly error = input.required<Error>();
  readonly retry = output();
  readonly text = computed(() => textOf(this.error()));
  readonly trendingUpOutline = trendingUpOutline;
}
