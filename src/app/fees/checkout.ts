import { computed, inject, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { CommonService } from '../core/feedback/common.service';
import { Submission } from '../core/loading/submission';
import { onReturn, Outside } from '../core/platform/outside';
import { AwaitedPayments } from './awaited-payments';

/**
 * Hands the user over to the school's payment page, in the phone's own browser. Nobody tells the app
 * what he does there, so what the page shows no longer counts: `renew` must drop it and load anew.
 * It is called when the payment page has opened, and at every return to the app from then on.
 */
export class HandOver {
  private readonly outside = inject(Outside);
  private readonly common = inject(CommonService);
  private readonly payments = inject(AwaitedPayments);
  private readonly submission = new Submission();
  /** Lasts until the browser stands there: a second payment page would take the money twice. */
  readonly sending = computed(() => this.submission.sending() || this.outside.isLeaving());
  /** The user has tried to pay. */
  readonly started = signal(false);

  constructor(private readonly renew: () => void) {
    onReturn(() => {
      if (this.started()) renew();
    });
  }

  /** Asks the server first; its reply leads to the payment page's address, or to none. */
  start<Reply>(
    request: Observable<Reply>,
    addressOf: (reply: Reply) => string | null | undefined,
  ): void {
    if (this.sending()) return;
    this.started.set(true);
    this.submission.send(request).subscribe((reply) => {
      const address = addressOf(reply);
      if (address !== undefined) void this.open(address);
    });
  }

  private async open(address: string | null): Promise<void> {
    if (address && (await this.outside.openInBrowser(address))) {
      this.payments.begin();
      this.renew();
    } else {
      void this.common.presentToast('fees.payment_page_not_opened', 4000);
    }
  }
}
