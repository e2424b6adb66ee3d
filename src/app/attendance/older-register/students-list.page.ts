import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { pageState } from '../../core/ui/page-state';
import { SessionGuard } from '../../core/user/session-guard';
import { AttendanceService } from '../attendance.service';
import { AbsenteesState, ReportStudentsListState } from '../page-states';
import { AbsenteeRegister, MarkAbsentees } from './mark-absentees';

/** Marks the absentees of a class on a day. */
@Component({
  selector: 'page-students-list',
  imports: [MarkAbsentees],
  template: '<mark-absentees [register]="register" />',
})
export class StudentsListPage {
  private readonly service = inject(AttendanceService);
  private readonly session = inject(SessionGuard).open({ userId: 'No data' });
  private readonly state = pageState<AbsenteesState>('batch', 'date');

  readonly register = this.session && this.registerOf(this.state);

  private registerOf({ batch, date }: AbsenteesState): AbsenteeRegister {
    return {
      batch,
      date,
      students: this.service.loadAttendanceOn(batch.id, date),
      report: '/report-students-list',
      reportState: (totalAbsentees): ReportStudentsListState => ({
        route: true,
        batch,
        day: date,
        totalAbsentees,
      }),
    };
  }
}

const StudentsListPageModule: Routes = [{ path: '', component: StudentsListPage }];

export default StudentsListPageModule;
