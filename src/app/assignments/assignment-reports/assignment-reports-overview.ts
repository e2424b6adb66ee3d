import { Component, computed, inject, input } from '@angular/core';
import type { ChartConfiguration } from 'chart.js';
import { map } from 'rxjs';
import { assertSuccess } from '../../core/http/reply';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChartView } from '../../core/ui/chart';
import { AssignmentProvider } from '../assignment.provider';
import { COLOURS, StatisticsQuery } from './statistics';
import { YearFigures, YearFiguresFrame } from './year-figures';

/** The number of published and completed assignments in a school year. */
@Component({
  selector: 'assignment-reports-overview',
  imports: [ChartView, TranslatorPipe, YearFiguresFrame],
  template: `
    <year-figures [source]="source">
      @if (chart(); as config) {
        <app-chart
          [config]="config"
          [label]="'assignment_reports.assignment_report' | translator"
        />
        <dl>
          @for (row of counts(); track row.text) {
            <div>
              <dt>{{ row.text | translator }}</dt>
              <dd>{{ row.count }}</dd>
            </div>
          }
        </dl>
      }
    </year-figures>
  `,
  styleUrl: './assignment-reports-overview.css',
})
export class AssignmentReportsOverviewComponent {
  private readonly service = inject(AssignmentProvider);
  private readonly texts = inject(Texts);
  readonly filterOptions = input.required<StatisticsQuery | undefined>();

  readonly source = new YearFigures(this.filterOptions, (query) =>
    this.service.getAssignmentOverview(query).pipe(
      map(assertSuccess),
      map(({ statistics }) => statistics ?? {}),
    ),
  );
  readonly counts = computed(() => {
    const { total, completed, published } = this.source.figures.value() ?? {};
    return [
      { text: 'assignment_reports_overview.overall_assignments', count: total },
      { text: 'assignment_reports_overview.completed', count: completed },
      { text: 'assignment_reports_overview.published', count: published },
    ].filter(({ count }) => count != null);
  });
  readonly chart = computed((): ChartConfiguration | undefined => {
    const stats = this.source.figures.value();
    if (!stats) return undefined;
    const slices = ['published', 'completed'] as const;
    return {
      type: 'doughnut',
      data: {
        labels: slices.map((name) => this.texts.get(`assignment_reports_overview.${name}`)),
        datasets: [
          {
            data: slices.map((name) => stats[name] ?? 0),
            backgroundColor: slices.map((name) => COLOURS[name]),
          },
        ],
      },
      options: { plugins: { legend: { display: true, position: 'bottom' } } },
    };
  });
}
