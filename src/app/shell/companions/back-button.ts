import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AlertController } from '@ionic/angular/alert-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { AppInfo } from '../../core/platform/app-info';
import { Texts } from '../../core/texts/texts.service';

const LEAVE_APP = 'leave the app';

/** On these pages, the phone's back button always leads to the same place. */
const FIXED_TARGETS: Record<string, string> = {
  '/errors': LEAVE_APP,
  '/announcements': '/tabs',
  '/student-document': '/tabs/home',
};

/** Where the button leads if there is no previous page. The default is the tabs. */
const TARGETS_WITHOUT_HISTORY: Record<string, string> = {
  '/tabs/home': LEAVE_APP,
  '/tutorial': LEAVE_APP,
  '/schools-list': LEAVE_APP,
  '/school-login': LEAVE_APP,
  '/walkthrough': LEAVE_APP,
  '/change-password': '/tutorial',
};

/** Handles the phone's back button, unless an open dialog or menu handles it. */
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
    // Doesn't use the browser's history, because a frame on the page may have added entries to it.
    if (!(page in FIXED_TARGETS) && (await this.navigation.pop())) return;
    const target = FIXED_TARGETS[page] ?? TARGETS_WITHOUT_HISTORY[page] ?? '/tabs';
    if (target === LEAVE_APP) await this.showExitAlert();
    else await this.navigation.navigateRoot(target, { replaceUrl: true });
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
