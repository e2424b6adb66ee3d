import { Component, computed, inject, viewChildren } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { LoadEnd } from '../../core/loading/load-end';
import { Texts } from '../../core/texts/texts.service';
import { AttendanceReportState } from '../people';
import { AttendancePanel } from './attendance-panel';

/** Who is at school, and who works there. */
@Component({
  selector: 'attendance-overview',
  imports: [AttendancePanel, LoadEnd],
  template: `
    <load-end [of]="parts()" [quiet]="missing()" />
    <attendance-panel people="students" (openReports)="goToReports('/student-report', $event)" />
    <attendance-panel people="employees" (openReports)="goToReports('/employee-report', $event)" />
  `,
  styles: `
    :host {
      display: block;
    }
    /* Figures without numbers may be those of the last panel. */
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
  readonly missing = computed(() =>
    this.panels()
      .flatMap((panel) => panel.missing() ?? [])
      .map((key) => this.texts.get(key))
      .join(this.texts.get('common.comma')),
  );
  readonly parts = computed(() => this.panels().flatMap((panel) => panel.parts()));

  goToReports(report: string, state: AttendanceReportState): void {
    void this.navigation.navigateForward(report, { state });
  }
}
