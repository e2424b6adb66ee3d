import { Component, computed, inject, viewChildren } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { LoadEnd } from '../../core/loading/load-end';
import { Texts } from '../../core/texts/texts.service';
import { AbsenteeReportState } from '../people';
import { AttendancePanel } from './attendance-panel';

/** The attendance of students and employees. */
@Component({
  selector: 'attendance-overview',
  imports: [AttendancePanel, LoadEnd],
  template: `
    <load-end [of]="parts()" [quiet]="failedNames()" />
    <attendance-panel people="students" (openReports)="goToReports('/student-report', $event)" />
    <attendance-panel people="employees" (openReports)="goToReports('/employee-report', $event)" />
  `,
  styles: `
    :host {
      display: block;
    }
    /* Stays visible when the user scrolls, because the last panel may have failed. */
    load-end {
      position: sticky;
      z-index: 1;
      top: 0;
      display: block;
    }
  `,
})
export class AttendanceOverviewComponent {
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);
  private readonly panels = viewChildren(AttendancePanel);
  readonly failedNames = computed(() =>
    this.panels()
      .flatMap((panel) => panel.failedText() ?? [])
      .map((key) => this.texts.get(key))
      .join(this.texts.get('common.comma')),
  );
  readonly parts = computed(() => this.panels().flatMap((panel) => panel.parts()));

  goToReports(report: string, state: AbsenteeReportState): void {
    void this.navigation.navigateForward(report, { state });
  }
}
