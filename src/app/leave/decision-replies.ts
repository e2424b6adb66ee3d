import { inject, Service } from '@angular/core';
import { filter, MonoTypeOperatorFunction, pipe, tap } from 'rxjs';
import { CommonService } from '../core/feedback/common.service';
import { plainText } from '../core/filters/plain-text';
import { Refusal } from '../core/http/reply';
import { DecisionReply } from './leave.service';

/** Handles the server's reply to an application or a decision. */
@Service()
export class DecisionReplies {
  private readonly common = inject(CommonService);

  /** Emits only successful replies. A refusal shows an alert with all its reasons. */
  onSuccess<Answer extends DecisionReply>(): MonoTypeOperatorFunction<Answer> {
    return pipe(
      tap((reply) => {
        const { success, description, reasons } = reply;
        if (success === true) return;
        // A refusal without a reason is treated like a failed request.
        if (!description && !reasons?.length) throw new Refusal(reply);
        void this.common.presentAlert('Error', plainText(description), reasons?.map(plainText));
      }),
      filter(({ success }) => success === true),
    );
  }
}
