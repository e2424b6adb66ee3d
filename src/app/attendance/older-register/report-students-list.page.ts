import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { BatchProvider } from '../../core/school/batch.provider';
import { pageState } from '../../core/ui/page-state';
import { SessionGuard } from '../../core/user/session-guard';
import { ReportStudentsListState } from '../page-states';
import { AbsenteeList, AbsenteeReport } from './absentee-list';

/** The absentees of a class on a day. */
@Component({
  selector: 'page-report-students-list',
  imports: [AbsenteeList],
  template: '<absentee-list [report]="report" />',
})
export class ReportStudentsListPage {
  private readonly provider = inject(BatchProvider);
  private readonly state = pageState<ReportStudentsListState>('batch', 'day');

  readonly report = inject(SessionGuard).open() && this.reportOf(this.state);

  private reportOf({ route, batch, day, totalAbsentees }: ReportStudentsListState): AbsenteeReport {
    return {
      batch,
      date: day,
      totalAbsentees,
      isSaved: route === true,
      absentees: this.provider.loadBatchStudentsAttendanceListDay(batch.id, day),
    };
  }
}

const ReportStudentsListPageModule: Routes = [{ path: '', component: ReportStudentsListPage }];

export default ReportStudentsListPageModule;
