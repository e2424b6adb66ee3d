import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/** Opens home: `await this.homeTab.open()`. */
@Service()
export class HomeTab {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  /** Closes all other pages. */
  async open(): Promise<void> {
    // If home is already open, the UI kit doesn't navigate, and would use this call's direction for the next page.
    if (this.router.url !== '/tabs/home')
      await this.navigation.navigateRoot('/tabs/home', { replaceUrl: true });
  }
}
