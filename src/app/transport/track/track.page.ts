/*
 * Follows one vehicle: the parameters from the navigation state go into a signal, and `tracking`
 * loads a status from them, from which `liveMap` takes the address. A push message about the route
 * changes the signal, and that starts the next load. `ShownRoute` carries the route's id out of
 * the page.
 */
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { busOutline } from 'ionicons/icons';
import { map, of } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { load } from '../../core/loading/load';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { LoadFailed } from '../../core/loading/load-failed';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { RefreshButton } from '../../core/ui/refresh-button';
import { WebFrame } from '../../core/ui/web-frame';
import { TransportService } from '../transport.service';
import { ShownRoute } from './shown-route';
import { liveMap, TrackingStatus, trackingStatus, TrackParams } from './tracking';

/** Shows a vehicle on its live map. */
@Component({
  selector: 'page-track',
  imports: [
    CustomDateFormatPipe,
    EmptyState,
    IonContent,
    IonSpinner,
    LoadFailed,
    PageHeader,
    RefreshButton,
    TranslatorPipe,
    WebFrame,
  ],
  templateUrl: './track.page.html',
  styleUrl: './track.page.css',
})
export class TrackPage {
  private readonly service = inject(TransportService);
  private readonly trackParams = signal(
    pageState<{ data?: { trackParams?: TrackParams } }>().data?.trackParams,
  );

  readonly busOutline = busOutline;
  readonly liveMap = liveMap;
  readonly tracking = load({
    params: this.trackParams,
    // An address that is known already needs no request. It gets the status 'trackable' because
    // `liveMap` accepts no other.
    stream: (vehicle) =>
      vehicle.url
        ? of<TrackingStatus>({ status: 'trackable', url: vehicle.url })
        : this.service.fetchTrackingUrl(vehicle).pipe(map(trackingStatus)),
    forbidden: 'stay',
    toast: null,
  });

  constructor() {
    const vehicle = this.trackParams();
    // Without a vehicle in the navigation state there is nothing to follow, so the page gives way
    // to the list.
    if (!vehicle)
      void inject(NavController).navigateBack('/transport', { replaceUrl: true, animated: false });
    // An empty `url` counts as unknown, so the route's id is stored in that case.
    inject(ShownRoute).id = vehicle?.url ? null : vehicle?.routeId;
    inject(TopicBus)
      .on<{ direction?: string }>('tracking_details:received')
      .pipe(takeUntilDestroyed())
      .subscribe(({ direction }) => this.loadData({ direction }));
  }

  /** Removes the old map at once, because it shows an old position, and loads the new one. */
  loadData(change?: Pick<TrackParams, 'direction'>): void {
    // Creates a new object even without a change. The signal compares references, so this alone is
    // enough to load again with the same vehicle.
    this.trackParams.update((vehicle) => ({ ...vehicle, ...change }));
  }
}

const TrackPageModule: Routes = [{ path: '', component: TrackPage }];

export default TrackPageModule;
