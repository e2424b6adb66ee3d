import { Component, computed, inject, input } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import type { ChartConfiguration } from 'chart.js';
import { BatchAttendance } from '../../core/school/batch';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChartView } from '../../core/ui/chart';
import { AttendanceRegisterType } from '../attendance';

/** How a class was attended since its year began: in days or, with a register for each lesson, by subject. */
@Component({
  selector: 'batch-overview',
  imports: [ChartView, IonCard, TranslatorPipe],
  templateUrl: './batch-overview.html',
  styleUrl: '../../core/ui/figures.css',
})
export class BatchOverview {
  readonly report = input.required<BatchAttendance>();
  private readonly texts = inject(Texts);

  readonly isSubjectWise = computed(
    () => this.report().attendanceType === AttendanceRegisterType.SUBJECT_WISE,
  );
  readonly average = computed(() => {
    const { totalAvgClass, attendances } = this.report();
    return this.isSubjectWise() ? (totalAvgClass ?? 0) : attendances?.overall;
  });
  readonly durations = computed(() => {
    const { overall, last10Days, last1Month, last3Months } = this.report().attendances ?? {};
    return [
      { label: 'attendance_report.overall', value: overall },
      { label: 'attendance_report.last_10_days', value: last10Days },
      { label: 'attendance_report.last_month', value: last1Month },
      { label: 'attendance_report.last_3_month', value: last3Months },
    ];
  });
  readonly chart = computed((): ChartConfiguration | undefined => {
    const present = Number(this.average() ?? NaN);
    if (isNaN(present)) return undefined;
    return {
      type: 'doughnut',
      data: {
        labels: ['attendance_report.present', 'attendance_report.absent'].map((key) =>
          this.texts.get(key),
        ),
        datasets: [
          {
            data: [present, Number((100 - present).toFixed(2))],
            backgroundColor: ['#2E4C6F', '#C24587'],
          },
        ],
      },
      options: { plugins: { legend: { display: true, position: 'bottom' } } },
    };
  });
}
