import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { CommonService } from '../../../core/feedback/common.service';
import { AppUpdate } from '../../../core/platform/app-update';
import { isIos } from '../../../core/platform/platform';
import { SyncStore } from '../../../core/store/sync-store';
import { Texts } from '../../../core/texts/texts.service';

const COUNTER = 'canckeCounterForUpdateAlert';
const CANCELS = 3;

/** Offers a newer version of the app. The user may put it off three times. */
@Service()
export class AppUpdateManager {
  private readonly store = inject(SyncStore);
  private readonly appUpdate = inject(AppUpdate);
  private readonly alerts = inject(AlertController);
  private readonly common = inject(CommonService);
  private readonly texts = inject(Texts);

  async checkForAppUpdate(): Promise<void> {
    const offer = await this.appUpdate.available();
    if (offer) await this.showUpdateAlert(offer.version ?? '');
    else this.store.setItem(COUNTER, '');
  }

  private async showUpdateAlert(availableVersion: string): Promise<void> {
    const forced = this.cancels() >= CANCELS;
    const storeName = isIos() ? 'App Store' : 'Playstore';
    const alert = await this.alerts.create({
      header: this.texts.get('app_update_dialog.title_app_update'),
      message: this.texts.get('app_update_dialog.msg_app_update', { availableVersion, storeName }),
      backdropDismiss: !forced,
      buttons: [
        {
          text: this.texts.get('app_update_dialog.btn_cancel'),
          role: 'cancel',
          cssClass: forced ? 'alert-button-cancel-disabled' : '',
          htmlAttributes: { disabled: forced },
        },
        {
          text: this.texts.get('app_update_dialog.btn_update'),
          handler: () => {
            void this.update().catch((error: unknown) => console.info('No update:', error));
            return false;
          },
        },
      ],
    });
    await alert.present();
    await alert.onWillDismiss();
    this.countCancel();
  }

  private async update(): Promise<void> {
    if (isIos()) await this.appUpdate.openStore();
    else if (await this.appUpdate.install()) this.store.setItem(COUNTER, '');
  }

  private countCancel(): void {
    const cancels = this.cancels() + 1;
    this.store.setItem(COUNTER, String(cancels));
    const left = CANCELS - cancels;
    if (left > 0)
      void this.common.presentCustomToast('app_update_dialog.cancel_attempt_left_msg', left, 2000);
  }

  private cancels(): number {
    return parseInt(this.store.getItem(COUNTER) ?? '') || 0;
  }
}
