import { inject, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { TopicBus } from '../core/bus/topic-bus';
import { CommonService } from '../core/feedback/common.service';
import { Submission } from '../core/loading/submission';
import { onReturn, Outside } from '../core/platform/outside';

/**
 * Hands the user over to the school's payment page, in the phone's own browser. Nobody tells the app
 * what he does there, so what the page shows no longer counts: `renew` must drop it and load anew.
 * It is called when the payment page has opened, and at every return to the app from then on.
 */
export class HandOver {
  private readonly outside = inject(Outside);
  private readonly common = inject(CommonService);
  private readonly bus = inject(TopicBus);
  private readonly submission = new Submission();
  readonly sending = this.submission.sending;
  /** The user has tried to pay. */
  readonly started = signal(false);
  /** He has seen the payment page: what he paid there may not be known here yet. */
  readonly opened = signal(false);

  constructor(private readonly renew: () => void) {
    onReturn(() => {
      if (this.started()) renew();
    });
  }

  /** Asks the server first; its reply leads to the payment page's address, or to none. */
  start<Reply>(request: Observable<Reply>, addressOf: (reply: Reply) => string | undefined): void {
    this.started.set(true);
    this.submission.send(request).subscribe((reply) => {
      const address = addressOf(reply);
      if (address !== undefined) void this.open(address);
    });
  }

  private async open(address: string): Promise<void> {
    if (await this.outside.openInBrowser(address)) {
      this.opened.set(true);
      this.bus.publish('fees:handed_over');
      this.renew();
    } else {
      void this.common.presentToast('fees.payment_page_not_opened', 4000);
    }
  }
}
