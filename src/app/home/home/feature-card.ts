import { Component, computed, ElementRef, input, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonBadge } from '@ionic/angular/ion-badge';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Dashboard } from './dashboard';
import { Feature } from './features';

/** A link to a feature, with its picture, name and badge. Lessons, events and leave requests add rows. */
@Component({
  selector: 'feature-card',
  imports: [CustomDateFormatPipe, IonBadge, JoinedPipe, RouterLink, TranslatorPipe],
  templateUrl: './feature-card.html',
  styleUrl: './feature-card.css',
  host: { '[class.wide]': 'hasRows()' },
})
export class FeatureCard {
  readonly feature = input.required<Feature>();
  /** Undefined until the server has replied. */
  readonly dashboard = input<Dashboard>();
  /** The height of the placeholder for the rows, until the dashboard is loaded. */
  readonly expectedHeight = input(0);
  /** Employees see the class of each lesson. Students know theirs. */
  readonly isEmployee = input.required<boolean>();
  readonly hasPartner = input.required<boolean>();

  readonly count = computed(() => {
    const dashboard = this.dashboard();
    return dashboard && this.feature().count?.(dashboard);
  });
  readonly periods = computed(() =>
    this.feature().link === 'timetables' ? (this.dashboard()?.timetables?.periods ?? []) : [],
  );
  readonly events = computed(() =>
    this.feature().link === 'events' ? (this.dashboard()?.events?.events ?? []) : [],
  );
  readonly hasLeaveToApprove = computed(
    () => this.feature().link === 'leaveRequests' && !!this.count(),
  );
  readonly hasRows = computed(() =>
    this.dashboard()
      ? !![...this.periods(), ...this.events()].length || this.hasLeaveToApprove()
      : !!this.expectedHeight(),
  );

  private readonly rows = viewChild<ElementRef<HTMLElement>>('rows');
  rowsHeight(): number {
    return this.rows()?.nativeElement.offsetHeight ?? 0;
  }
}
