import { Component, computed, inject, input, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { map } from 'rxjs';
import { dayText } from '../../core/dates/dates';
import { followToday } from '../../core/dates/follow-today';
import { today } from '../../core/dates/today';
import { assertSuccessFlag } from '../../core/http/reply';
import { loadPages } from '../../core/lists/load-pages';
import { LoadEnd } from '../../core/loading/load-end';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { DateField } from '../../core/ui/date-field';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { AdminReportsProvider } from '../admin-reports.provider';
import { knownCodes, withList } from '../failures';
import { AbsenteeReportState, GroupChoice, groupQuery, People } from '../people';
import { dayFirst, dayQuestion } from '../ranges';
import { CustomTableComponent } from '../report-table';
import { columnsOf, rowOf } from './absentees';

/** The text keys that differ between students and employees. */
const WORDS = {
  students: {
    title: 'analytics_and_reports.student_report.student_attendance',
    all: 'analytics_and_reports.student_report.all',
    group: 'analytics_and_reports.student_report.batch',
  },
  employees: {
    title: 'analytics_and_reports.employee_report.employee_attendance',
    all: 'analytics_and_reports.employee_report.all',
    group: 'analytics_and_reports.employee_report.department',
  },
};

/** The absent students or employees on a day, in one group or in all. */
@Component({
  selector: 'page-absentee-report',
  imports: [
    ChoiceField,
    CustomTableComponent,
    DateField,
    IonContent,
    IonToolbar,
    LoadEnd,
    PageHeader,
    TranslatorPipe,
  ],
  templateUrl: './absentee-report.page.html',
  styleUrl: '../counts.css',
})
export class AbsenteeReportPage {
  private readonly adminReports = inject(AdminReportsProvider);
  private readonly texts = inject(Texts);
  private readonly state = pageState<AbsenteeReportState>();
  /** From the `data` of the route. */
  readonly people = input.required<People>();

  readonly words = computed(() => WORDS[this.people()]);
  readonly choice = new GroupChoice(this.people, () => this.words().all, this.state.group);
  readonly day = signal(dayText(this.state.date ?? today()));
  readonly dayQuestion = dayQuestion;
  readonly shownDay = computed(() => dayFirst(this.day()));

  readonly report = withList(
    () => this.choice.list,
    loadPages({
      params: () => ({
        people: this.people(),
        query: { date: dayFirst(this.day()), ...groupQuery(this.people(), this.choice.chosen()) },
      }),
      stream: ({ people, query }, page) =>
        (people === 'students'
          ? this.adminReports.studentReports({ ...query, page })
          : this.adminReports.employeeReports({ ...query, page })
        ).pipe(map(assertSuccessFlag)),
      ...knownCodes,
    }),
  );

  readonly counts = computed(() => {
    const statistics = this.report.value()?.statistics ?? {};
    const isForStudents = this.people() === 'students';
    const total = isForStudents ? statistics.students_count : statistics.employees_count;
    const absent = statistics.absent_count;
    const present = total == null || absent == null ? undefined : Number(total) - Number(absent);
    const separator = isForStudents ? ': ' : ' - ';
    return [
      { label: 'analytics_and_reports.student_report.total', separator: ' - ', count: total },
      { label: 'analytics_and_reports.student_report.present', separator, count: present },
      ...(isForStudents
        ? [
            {
              label: 'analytics_and_reports.student_report.late',
              separator,
              count: statistics.late_count,
            },
          ]
        : []),
      { label: 'analytics_and_reports.student_report.absent', separator, count: absent },
    ];
  });
  readonly headers = computed(() => columnsOf(this.people(), !this.choice.chosen()));
  readonly rows = computed(() => {
    const people = this.people();
    const hasAllGroups = !this.choice.chosen();
    const group = people === 'students' ? 'student_report' : 'employee_report';
    const translate = (value = '') =>
      value && this.texts.get(`analytics_and_reports.${group}.${value}`, null, value);
    return (this.report.value()?.data ?? []).map((absentee) =>
      rowOf(people, absentee, hasAllGroups, translate),
    );
  });

  constructor() {
    followToday(this.day);
  }
}

export const StudentReportPageModule: Routes = [
  { path: '', component: AbsenteeReportPage, data: { people: 'students' } },
];
export const EmployeeReportPageModule: Routes = [
  { path: '', component: AbsenteeReportPage, data: { people: 'employees' } },
];
