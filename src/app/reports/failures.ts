import { Component, computed, input, output } from '@angular/core';
import { trendingUpOutline } from 'ionicons/icons';
import { FailureRules } from '../core/loading/failures.service';
import { Loaded } from '../core/loading/load';
import { reasonOf } from '../core/http/reply';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { EmptyState } from '../core/ui/empty-state';
import { LoadFailed } from '../core/loading/load-failed';

/** The error code for a day without statistics, such as a holiday. */
export const NO_FIGURES = 'AttendanceStatisticsQuery::InvalidStatistics';

/** The text keys for error codes of the server. After these errors, a retry would not help. */
const CODES: Record<string, string | undefined> = {
  [NO_FIGURES]: 'analytics_and_reports.error.no_table_data',
  'FeeStatisticsQuery::NoFinancialYear': 'analytics_and_reports.error.no_financial_year',
  'TransactionStatisticsQuery::NoFinancialYear': 'analytics_and_reports.error.no_financial_year',
  'ApplicantStatisticsQuery::NoAcademicYear': 'analytics_and_reports.error.no_academic_year',
};

/** For statistics: shows a text in place of the server's code. A day without school needs no toast. */
export const knownCodes: FailureRules = {
  toast: (reason) => (reason === NO_FIGURES ? null : CODES[reason]),
};

/** For reports that show the server's message for every status, and stay open after a 403. */
export const serverMessages: FailureRules = {
  forbidden: 'stay',
  toast: (reason) => CODES[reason] ?? (reason || undefined),
};

/** Makes `reload` also reload a list that has failed, so that one "Try again" is enough for both. */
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

/** The text key for a failure, if a retry would not help. */
export const textOf = (error?: Error): string | undefined => CODES[reasonOf(error) ?? ''];

/** Replaces figures that failed to load. */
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
