import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { Id } from '../../core/models/model';
import { pageState } from '../../core/ui/page-state';
import { SessionGuard } from '../../core/user/session-guard';
import { AttendanceService } from '../attendance.service';
import { ReportSubjectStudentsListState, SubjectAbsenteesState } from '../page-states';
import { AbsenteeRegister, MarkAbsentees } from './mark-absentees';

/** Marks the absentees of a lesson. */
@Component({
  selector: 'page-subject-absentees-list',
  imports: [MarkAbsentees],
  template: '<mark-absentees [register]="register" />',
})
export class SubjectAbsenteesListPage {
  private readonly service = inject(AttendanceService);
  private readonly session = inject(SessionGuard).open({ userId: 'Account not found' });
  private readonly state = pageState<SubjectAbsenteesState>(
    'batch',
    'date',
    'subjectId',
    'classTimingId',
  );

  readonly register = this.session && this.registerOf(this.state, this.session.userId);

  private registerOf(state: SubjectAbsenteesState, employee_id: Id): AbsenteeRegister {
    const { batch, date, subjectId, classTimingId } = state;
    return {
      batch,
      date,
      students: this.service.loadPeriodAttendanceOn(batch.id, date, subjectId, classTimingId),
      lesson: { employee_id, class_timing_id: classTimingId, subject_id: subjectId },
      report: '/report-subject-students-list',
      reportState: (): ReportSubjectStudentsListState => ({
        route: true,
        batch,
        subjectId,
        classTimingId,
        date,
      }),
    };
  }
}

const SubjectAbsenteesListPageModule: Routes = [{ path: '', component: SubjectAbsenteesListPage }];

export default SubjectAbsenteesListPageModule;
