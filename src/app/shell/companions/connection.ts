import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { concatMap } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { Network } from '../../core/platform/network';

/** This page needs no connection: its videos are stored on the phone. */
const OFFLINE_VIDEOS = '/tabs/learn/videos';

/** Covers the app with the offline page while there is no connection. The pages below keep their state. */
@Service()
export class Connection {
  private readonly network = inject(Network);
  private readonly bus = inject(TopicBus);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  start(): void {
    // Loads the offline page now, because a browser can't load its code without a connection.
    void import('../errors/errors.page');
    this.network.connected
      // Waits until the offline page is open. Otherwise, it would stay open if the connection returns immediately.
      .pipe(
        concatMap((connected) => (connected ? this.closeOfflinePage() : this.openOfflinePage())),
      )
      .subscribe();
  }

  private async openOfflinePage(): Promise<void> {
    this.bus.publish('event:no_network', {});
    if (this.router.url === OFFLINE_VIDEOS) return;
    // Without a connection, a browser can't load the code of the animation either.
    await this.navigation.navigateForward('/errors', { animated: false });
  }

  private async closeOfflinePage(): Promise<void> {
    if (this.router.url === '/errors') await this.navigation.pop();
  }
}
