import { Component, computed, inject, input } from '@angular/core';
import { barChartOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { dayjs } from '../../core/dates/dates';
import { assertData } from '../../core/http/reply';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChartParts } from '../../core/ui/chart-parts';
import { EmptyState } from '../../core/ui/empty-state';
import { AssignmentProvider } from '../assignment.provider';
import { graphParts, LAST_WEEK, rangeText, StatisticsQuery } from './statistics';
import { YearFigures, YearFiguresFrame } from './year-figures';

/** A graph with the number of published and completed assignments on each day. */
@Component({
  selector: 'assignment-reports-graphview',
  imports: [ChartParts, CustomDateFormatPipe, EmptyState, TranslatorPipe, YearFiguresFrame],
  template: `
    <year-figures [source]="source">
      @let days = range();
      @if (days.text; as text) {
        @let end = days.end | customDateFormat: 'D MMM YYYY';
        <p>
          @if (text.key) {
            @let start = days.start | customDateFormat: 'D MMM YYYY';
            {{ text.key | translator: { count: text.count, start, end } }}
          } @else {
            {{ end }}
          }
        </p>
      }
      @if (parts()?.length) {
        <chart-parts
          [parts]="parts()!"
          [label]="'assignment_reports.assignment_report' | translator"
        />
      } @else if (parts()) {
        <empty-state
          [icon]="barChartOutline"
          [message]="'assignment_reports_graphview.no_data' | translator"
        />
      }
    </year-figures>
  `,
  styles: `
    p {
      text-align: center;
      color: var(--text-quiet);
    }
  `,
})
export class AssignmentReportsGraphviewComponent {
  private readonly service = inject(AssignmentProvider);
  private readonly texts = inject(Texts);
  readonly filterOptions = input.required<StatisticsQuery | undefined>();

  readonly barChartOutline = barChartOutline;

  readonly source = new YearFigures(this.filterOptions, (query) =>
    this.service.getAssignmentGraphData(query.start_date ? query : { ...LAST_WEEK, ...query }).pipe(
      map(assertData('statistics')),
      map(({ statistics }) => statistics ?? {}),
    ),
  );
  readonly parts = computed(() => {
    const statistics = this.source.figures.value();
    return (
      statistics &&
      graphParts(statistics, (name) => this.texts.get(`assignment_reports_graphview.${name}`))
    );
  });

  private readonly now = dayjs();
  readonly range = computed(() => {
    const { date_range = 7, start_date, end_date } = this.filterOptions() ?? LAST_WEEK;
    const start = start_date ? dayjs(start_date) : this.now.subtract(date_range ?? 7, 'day');
    const end = start_date ? dayjs(end_date) : this.now;
    return { start, end, text: rangeText(start, end) };
  });
}
