import { computed, inject, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { CommonService } from '../core/feedback/common.service';
import { Submission } from '../core/loading/submission';
import { onReturn, Outside } from '../core/platform/outside';
import { AwaitedPayments } from './awaited-payments';

/**
 * Opens the school's payment page in the phone's browser. The app doesn't learn whether the user pays there,
 * so the data of the app's own page can be stale: `reload` must drop the data and load it again. It runs when
 * the payment page has opened, and from then on each time the user returns to the app.
 */
export class Checkout {
  private readonly outside = inject(Outside);
  private readonly common = inject(CommonService);
  private readonly payments = inject(AwaitedPayments);
  private readonly submission = new Submission();
  /** True until the browser has opened, because with a second payment page, the user could pay twice. */
  readonly sending = computed(() => this.submission.sending() || this.outside.isLeaving());
  /** The user has tried to pay. */
  readonly started = signal(false);

  constructor(private readonly reload: () => void) {
    onReturn(() => {
      if (this.started()) reload();
    });
  }

  /**
   * Sends the request, and opens the payment page at the address from its reply. If `addressOf` returns null, a
   * toast says that there is no payment page. If it returns undefined, nothing happens.
   */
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
      this.reload();
    } else {
      void this.common.presentToast('fees.payment_page_not_opened', 4000);
    }
  }
}
