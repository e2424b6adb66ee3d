import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonBadge } from '@ionic/angular/ion-badge';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Dashboard } from './dashboard';
import { Feature } from './features';

/** The way into a feature: its picture and name, what waits there, and the rows that matter today. */
@Component({
  selector: 'feature-card',
  imports: [CustomDateFormatPipe, IonBadge, JoinedPipe, RouterLink, TranslatorPipe],
  templateUrl: './feature-card.html',
  styleUrl: './feature-card.css',
  host: { '[class.wide]': 'hasRows()' },
})
export class FeatureCard {
  readonly feature = input.required<Feature>();
  /** What waits there; nothing until the server has said so. */
  readonly dashboard = input<Dashboard>();
  /** How many rows it is likely to have: their places are kept meanwhile. */
  readonly likelyRows = input(0);
  /** Teachers want to know which class; students know theirs. */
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
  readonly leaveWaits = computed(() => this.feature().link === 'leaveRequests' && !!this.count());
  readonly places = computed(() =>
    Array.from({ length: this.dashboard() ? 0 : this.likelyRows() }),
  );
  readonly hasRows = computed(
    () => !![...this.periods(), ...this.events(), ...this.places()].length || this.leaveWaits(),
  );
}
