import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { busOutline, chevronForward } from 'ionicons/icons';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { keepCurrent } from '../../core/loading/reentry';
import { RenewalFailed } from '../../core/loading/renewal-failed';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { ValueRows } from '../../core/ui/value-rows';
import { ChosenChild } from '../../core/user/chosen-child';
import { TransportService } from '../transport.service';
import { RouteCard, routeCards } from './routes';

/** The user's own bus routes, and other routes that they may follow. */
@Component({
  selector: 'page-transport',
  imports: [
    EmptyState,
    IonCard,
    IonContent,
    IonIcon,
    LoadEnd,
    PageHeader,
    RenewalFailed,
    TranslatorPipe,
    ValueRows,
  ],
  templateUrl: './transport.page.html',
  styleUrl: './transport.page.css',
})
export class TransportPage {
  private readonly service = inject(TransportService);
  private readonly navigation = inject(NavController);
  readonly child = inject(ChosenChild);

  readonly busOutline = busOutline;
  readonly chevronForward = chevronForward;
  readonly routes = load({
    stream: () => this.service.getTransportDetails().pipe(map(routeCards)),
    forbidden: 'stay',
    toast: null,
  });

  constructor() {
    keepCurrent(() => this.routes.reload());
  }

  gotoTrackPage({ trackParams }: RouteCard): void {
    void this.navigation.navigateForward('/track', { state: { data: { trackParams } } });
  }
}

const TransportPageModule: Routes = [{ path: '', component: TransportPage }];

export default TransportPageModule;
