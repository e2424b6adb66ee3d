import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { LeaveStatus } from './leave';

/** The status of an application: `<leave-statuses [of]="statusesOf(leave)" />`. */
@Component({
  selector: 'leave-statuses',
  imports: [IonBadge, TranslatorPipe],
  template: `
    @for (status of of(); track status.text) {
      <ion-badge [color]="status.colour">{{ status.text | translator }}</ion-badge>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-s);
    }
    ion-badge {
      white-space: normal;
    }
  `,
})
export class LeaveStatuses {
  readonly of = input.required<readonly LeaveStatus[]>();
}
