import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AlertController } from '@ionic/angular/alert-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { AppInfo } from '../../core/platform/app-info';
import { Texts } from '../../core/texts/texts.service';

const LEAVE_APP = 'leave the app';

/** Where the phone's back button leads whatever lies below the page. */
const ALWAYS: Record<string, string> = {
  '/errors': LEAVE_APP,
  '/announcements': '/tabs',
  '/student-document': '/tabs/home',
};

/** Where it leads from a page with none below; from any other, to the tabs. */
const FROM_THE_BOTTOM: Record<string, string> = {
  '/tabs/home': LEAVE_APP,
  '/tutorial': LEAVE_APP,
  '/schools-list': LEAVE_APP,
  '/school-login': LEAVE_APP,
  '/walkthrough': LEAVE_APP,
  '/change-password': '/tutorial',
};

/** The phone's back button, where no open dialog or menu takes it for itself. */
@Service()
export class BackButton {
  private readonly app = inject(AppInfo);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(Texts);
  private isExitAlertShown = false;

  async start(): Promise<void> {
    await this.app.onBackButton(() => void this.goBack());
  }

  private async goBack(): Promise<void> {
    const page = this.router.url;
    // Not by the browser's history, which a frame on the page may have filled with entries of its own.
    if (!(page in ALWAYS) && (await this.navigation.pop())) return;
    const way = ALWAYS[page] ?? FROM_THE_BOTTOM[page] ?? '/tabs';
    if (way === LEAVE_APP) await this.showExitAlert();
    else await this.navigation.navigateRoot(way, { replaceUrl: true });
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
