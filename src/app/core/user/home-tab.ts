import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/** Where a signed-in user starts. */
@Service()
export class HomeTab {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  /** In place of all that is open. */
  async open(): Promise<void> {
    // To the same address there is no navigation, and the next one would take over its direction.
    if (this.router.url !== '/tabs/home')
      await this.navigation.navigateRoot('/tabs/home', { replaceUrl: true });
  }
}
