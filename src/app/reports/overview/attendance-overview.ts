import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AttendanceReportState } from '../people';
import { AttendancePanel } from './attendance-panel';

/** Who is at school, and who works there. */
@Component({
  selector: 'attendance-overview',
  imports: [AttendancePanel],
  template: `
    <attendance-panel people="students" (openReports)="goToReports('/student-report', $event)" />
    <attendance-panel people="employees" (openReports)="goToReports('/employee-report', $event)" />
  `,
  styles: ':host { display: block }',
})
export class AttendanceOverviewComponent {
  private readonly navigation = inject(NavController);

  goToReports(report: string, state: AttendanceReportState): void {
    void this.navigation.navigateForward(report, { state });
  }
}
