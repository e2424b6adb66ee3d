import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { Downloader } from '../files/downloader';
import { AppSettings } from '../settings/app-settings';
import { TranslatorPipe } from '../texts/translator.pipe';
import { UserService } from '../user/user.service';

/**
 * A card with news about the partner's learning service. Its button opens a PDF that says more:
 * `<notification-banner show-if-lumora-plugin-enabled><p content>Now live!</p></notification-banner>`
 */
@Component({
  selector: 'notification-banner',
  imports: [IonButton, IonCard, TranslatorPipe],
  template: `
    <ion-card>
      <ng-content select="[content]" />
      <ion-button fill="clear" size="small" (click)="openPdf()">
        {{ 'notification_banner.know_more' | translator }}
      </ion-button>
    </ion-card>
  `,
  styles: `
    ion-card {
      display: grid;
      padding: var(--space-m) var(--space-m) 0;
      overflow-wrap: anywhere;
      --background: color-mix(in srgb, var(--accent) 12%, var(--surface));
      --color: var(--ink);
    }
    ion-button {
      justify-self: end;
    }
  `,
})
export class NotificationBannerComponent {
  /** Address of the PDF. By default, it is the partner's introduction for this user. */
  readonly knowMore = input<string>();
  private readonly user = inject(UserService);
  private readonly downloader = inject(Downloader);
  private knowMoreLink?: string;

  async openPdf(): Promise<void> {
    const userId = this.user.getMasterUserId() ?? '';
    this.knowMoreLink ??=
      this.knowMore() ??
      `${AppSettings.MS_DOMAIN}/integration_doc.pdf?user_id=${encodeURIComponent(userId)}`;
    await this.downloader.downloadWithNotice(
      { fileName: 'notification.pdf', mimeType: 'application/pdf', url: this.knowMoreLink },
      'Downloading report',
    );
  }
}
