import { Component, computed, inject, input } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { BatchAttendance } from '../../core/school/batch';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AttendanceRegisterType } from '../attendance';
import { AttendanceRing, Figure } from './attendance-ring';

/**
 * The attendance of a class in this school year: for several periods or, with a register for each
 * lesson, for each subject.
 */
@Component({
  selector: 'batch-overview',
  imports: [AttendanceRing, IonCard, TranslatorPipe],
  templateUrl: './batch-overview.html',
  styleUrls: ['../../core/ui/figures.css', './batch-overview.css'],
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
  readonly present = computed(() => Number(this.average() ?? NaN));
  readonly figures = computed((): Figure[] => {
    const { totalClasses, totalNoWorkingDays } = this.report();
    const present = this.present();
    const shares: Figure[] = [
      { name: 'present', value: `${present} %`, part: 'present' },
      { name: 'absent', value: `${Number((100 - present).toFixed(2))} %`, part: 'missed' },
    ];
    const sums: Figure[] = this.isSubjectWise()
      ? [
          { name: 'total_classes', value: totalClasses },
          { name: 'total_class_average', value: this.average() },
        ]
      : [{ name: 'total_working_days', value: totalNoWorkingDays }];
    return [...(isNaN(present) ? [] : shares), ...sums].map((figure) => ({
      ...figure,
      name: this.texts.get(`attendance_report.${figure.name}`),
    }));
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
}
