import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { CommonService } from '../../../core/feedback/common.service';
import { AppUpdate } from '../../../core/platform/app-update';
import { isIos } from '../../../core/platform/platform';
import { SyncStore } from '../../../core/store/sync-store';
import { Texts } from '../../../core/texts/texts.service';

const COUNTER = 'canckeCounterForUpdateAlert';
const MAX_CANCELS = 3;

/** Offers a new version of the app. The user can cancel three times. */
@Service()
export class AppUpdateManager {
  private readonly syncStore = inject(SyncStore);
  private readonly appUpdate = inject(AppUpdate);
  private readonly alerts = inject(AlertController);
  private readonly common = inject(CommonService);
  private readonly texts = inject(Texts);

  async checkForAppUpdate(): Promise<void> {
    const update = await this.appUpdate.available();
    if (update) await this.showUpdateAlert(update.version ?? '');
    else this.syncStore.setItem(COUNTER, '');
  }

  private async showUpdateAlert(availableVersion: string): Promise<void> {
    const isForced = this.cancels() >= MAX_CANCELS;
    const storeName = isIos() ? 'App Store' : 'Playstore';
    const alert = await this.alerts.create({
      header: this.texts.get('app_update_dialog.title_app_update'),
      message: this.texts.get('app_update_dialog.msg_app_update', { availableVersion, storeName }),
      backdropDismiss: !isForced,
      buttons: [
        {
          text: this.texts.get('app_update_dialog.btn_cancel'),
          role: 'cancel',
          cssClass: isForced ? 'alert-button-cancel-disabled' : '',
          htmlAttributes: { disabled: isForced },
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
    else if (await this.appUpdate.install()) this.syncStore.setItem(COUNTER, '');
  }

  private countCancel(): void {
    const cancels = this.cancels() + 1;
    this.syncStore.setItem(COUNTER, String(cancels));
    const attemptsLeft = MAX_CANCELS - cancels;
    if (attemptsLeft > 0)
      void this.common.presentCustomToast(
        'app_update_dialog.cancel_attempt_left_msg',
        attemptsLeft,
        2000,
      );
  }

  private cancels(): number {
    return parseInt(this.syncStore.getItem(COUNTER) ?? '') || 0;
  }
}
