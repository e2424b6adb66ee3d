import { Component, computed, inject, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronForward, newspaperOutline, trendingUpOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { dayjs, dayText } from '../../core/dates/dates';
import { followToday } from '../../core/dates/follow-today';
import { today } from '../../core/dates/today';
import { load } from '../../core/loading/load';
import { assertSuccessFlag, Refusal } from '../../core/http/reply';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { DateField } from '../../core/ui/date-field';
import { EmptyState } from '../../core/ui/empty-state';
import { AdminReportsProvider } from '../admin-reports.provider';
import { knownCodes, NO_FIGURES, textOf } from '../failures';
import { AttendanceReportState, GroupChoice, groupQuery, People } from '../people';
import { dayFirst, dayQuestion } from '../ranges';

/** The keys of the words that differ. */
const WORDS = {
  students: {
    groups: 'analytics_and_reports.attendance.batches',
    group: 'analytics_and_reports.attendance.batch',
    choice: 'analytics_and_reports.student_report.batch',
    total: 'analytics_and_reports.attendance.total_students',
  },
  employees: {
    groups: 'analytics_and_reports.attendance.departments',
    group: 'analytics_and_reports.attendance.dept',
    choice: 'analytics_and_reports.reports.department',
    total: 'analytics_and_reports.attendance.total_employees',
  },
};

/** How many students or employees were there on a day, of one group or all. */
@Component({
  selector: 'attendance-panel',
  imports: [ChoiceField, DateField, EmptyState, IonIcon, TranslatorPipe],
  templateUrl: './attendance-panel.html',
  styleUrl: './attendance-panel.css',
})
export class AttendancePanel {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly texts = inject(Texts);
  readonly people = input.required<People>();
  readonly openReports = output<AttendanceReportState>();

  readonly words = computed(() => WORDS[this.people()]);
  readonly choice = new GroupChoice(this.people, () => 'analytics_and_reports.attendance.overall');
  readonly day = signal(dayText(today()));
  readonly dayQuestion = dayQuestion;
  readonly dayLabel = computed(() => {
    const yesterday = dayText(dayjs(today()).subtract(1, 'day'));
    if (this.day() === dayText(today()))
      return this.texts.get('analytics_and_reports.attendance.today');
    if (this.day() === yesterday)
      return this.texts.get('analytics_and_reports.attendance.yesterday');
    return dayFirst(this.day());
  });

  readonly statistics = load({
    params: () => ({
      people: this.people(),
      query: { date: dayFirst(this.day()), ...groupQuery(this.people(), this.choice.chosen()) },
      // "Present today" is today's, whatever the day.
      today: today(),
    }),
    stream: ({ people, query }) =>
      (people === 'students'
        ? this.adminReports.studentAttendance(query)
        : this.adminReports.employeeAttendance(query)
      ).pipe(
        map(assertSuccessFlag),
        map(({ data }) => {
          if (!data?.statistics) throw new Refusal({ error: NO_FIGURES });
          return data.statistics;
        }),
      ),
    ...knownCodes,
  });
  readonly figures = computed(() => {
    const all = this.statistics.value() ?? {};
    const total = all.students_count ?? all.employees_count;
    return {
      groups: all.batch_count ?? all.department_count,
      total,
      absent: all.absent_count,
      presentToday:
        total == null || all.todays_absentees == null
          ? undefined
          : Number(total) - Number(all.todays_absentees),
    };
  });
  /** Why a day has none, such as one without school. */
  readonly noFigures = computed(() => textOf(this.statistics.error()));
  /** The key of what could not be loaded. */
  readonly missing = computed(() => {
    if (this.statistics.error() && !this.noFigures())
      return `analytics_and_reports.attendance.${this.people()}`;
    return this.choice.list.error() && this.words().choice;
  });
  /** What can be tried again, once for all panels. */
  readonly parts = computed(() =>
    this.noFigures() ? [this.choice.list] : [this.choice.list, this.statistics],
  );
  readonly icons = { chevronForward, newspaperOutline, trendingUpOutline };

  constructor() {
    followToday(this.day);
  }
}
