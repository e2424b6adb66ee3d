import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AlertController } from '@ionic/angular/alert-controller';
import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { AppInfo } from '../../core/platform/app-info';
import { Texts } from '../../core/texts/texts.service';

type BackStep = 'leave the app' | 'go back' | `/${string}`;

/** What the phone's back button does on a page; an address is opened in place of all that is open. */
export function backStep(page: string, hasPageBelow: boolean): BackStep {
  switch (page) {
    case '/errors':
      return 'leave the app';
    case '/announcements':
      return '/tabs';
    case '/student-document':
      return '/tabs/home';
    case '/tabs/home':
    case '/tutorial':
    case '/schools-list':
    case '/school-login':
    case '/walkthrough':
      return hasPageBelow ? 'go back' : 'leave the app';
    case '/change-password':
      return hasPageBelow ? 'go back' : '/tutorial';
    case '/tabs/events':
    case '/events':
    case '/tabs/messages':
    case '/tabs/account':
      return hasPageBelow ? 'go back' : '/tabs';
    default:
      // Below a tab there is no page, but before it there was another tab.
      return hasPageBelow || page.startsWith('/tabs/') ? 'go back' : '/tabs';
  }
}

/** The phone's back button, where no open dialog or menu takes it for itself. */
@Service()
export class BackButton {
  private readonly app = inject(AppInfo);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(Texts);
  private isExitAlertShown = false;

  async start(outlet: IonRouterOutlet): Promise<void> {
    await this.app.onBackButton(() => {
      const step = backStep(this.router.url, outlet.canGoBack());
      if (step === 'go back') this.navigation.back();
      else if (step === 'leave the app') void this.showExitAlert();
      else void this.navigation.navigateRoot(step, { replaceUrl: true });
    });
  }

  private async showExitAlert(): Promise<void> {
    if (this.isExitAlertShown) return;
    this.isExitAlertShown = true;
    const alert = await this.alerts.create({
      header: this.texts.get('alert.title_app_termination'),
      message: this.texts.get('alert.msg_close_app'),
      buttons: [
        { text: this.texts.get('alert.btn_cancel'), role: 'cancel' },
        { text: this.texts.get('alert.btn_exit'), handler: () => void this.app.exit() },
      ],
    });
    await alert.present();
    await alert.onDidDismiss();
    this.isExitAlertShown = false;
  }
}
