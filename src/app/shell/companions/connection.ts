import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { concatMap } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { Network } from '../../core/platform/network';

/** What it shows lies on the phone. */
const WITHOUT_CONNECTION = '/tabs/learn/videos';

/** Covers the app with the offline page while there is no connection; below it all stays as it was. */
@Service()
export class Connection {
  private readonly network = inject(Network);
  private readonly bus = inject(TopicBus);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  start(): void {
    // Without a connection, a browser could fetch neither the page any more nor an animation.
    void import('../errors/errors.page');
    this.network.connected
      // One after the other: a connection that is back at once must find the page open to close it.
      .pipe(
        concatMap((connected) => (connected ? this.closeOfflinePage() : this.openOfflinePage())),
      )
      .subscribe();
  }

  private async openOfflinePage(): Promise<void> {
    this.bus.publish('event:no_network', {});
    if (this.router.url === WITHOUT_CONNECTION) return;
    await this.navigation.navigateForward('/errors', { animated: false });
  }

  private async closeOfflinePage(): Promise<void> {
    if (this.router.url === '/errors') await this.navigation.pop();
  }
}
