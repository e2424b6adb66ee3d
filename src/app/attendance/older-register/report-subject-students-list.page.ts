import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { BatchProvider } from '../../core/school/batch.provider';
import { pageState } from '../../core/ui/page-state';
import { SessionGuard } from '../../core/user/session-guard';
import { ReportSubjectStudentsListState } from '../page-states';
import { AbsenteeList, AbsenteeReport } from './absentee-list';

/** The absentees of a lesson. */
@Component({
  selector: 'page-report-subject-students-list',
  imports: [AbsenteeList],
  template: '<absentee-list [report]="report" />',
})
export class ReportSubjectStudentsListPage {
  private readonly provider = inject(BatchProvider);
  private readonly state = pageState<ReportSubjectStudentsListState>(
    'batch',
    'date',
    'subjectId',
    'classTimingId',
  );

  readonly report = inject(SessionGuard).open() && this.reportOf(this.state);

  private reportOf(state: ReportSubjectStudentsListState): AbsenteeReport {
    const { route, batch, date, subjectId, classTimingId } = state;
    return {
      batch,
      date,
      isSaved: route === true,
      isLesson: true,
      absentees: this.provider.loadBatchStudentsAttendanceListSubjects(
        batch.id,
        date,
        subjectId,
        classTimingId,
      ),
    };
  }
}

const ReportSubjectStudentsListPageModule: Routes = [
  { path: '', component: ReportSubjectStudentsListPage },
];

export default ReportSubjectStudentsListPageModule;
