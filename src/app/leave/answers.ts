import { inject, Service } from '@angular/core';
import { filter, MonoTypeOperatorFunction, pipe, tap } from 'rxjs';
import { CommonService } from '../core/feedback/common.service';
import { plainText } from '../core/filters/plain-text';
import { Refusal } from '../core/http/reply';
import { DecisionReply } from './leave.service';

/** What the server answers to an application or a decision. */
@Service()
export class Answers {
  private readonly common = inject(CommonService);

  /** Lets a success through; a refusal stands in an alert, with all its reasons, until it is read. */
  onSuccess<Answer extends DecisionReply>(): MonoTypeOperatorFunction<Answer> {
    return pipe(
      tap((answer) => {
        const { success, description, reasons } = answer;
        if (success === true) return;
        // Without a word of why, it is a failure like any other.
        if (!description && !reasons?.length) throw new Refusal(answer);
        void this.common.presentAlert('Error', plainText(description), reasons?.map(plainText));
      }),
      filter(({ success }) => success === true),
    );
  }
}
