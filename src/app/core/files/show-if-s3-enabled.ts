/*
 * Hides its host element until the school's reply for the current input reports success. A new
 * input value makes switchMap drop the request still in flight, so a late reply for an old kind
 * has no effect. The error is caught inside the inner stream, because an error in the outer one
 * would end it for later inputs.
 */
import { Directive, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { catchError, of, switchMap } from 'rxjs';
import { S3UploadPolicy, UploadProvider } from './upload.provider';

/** Shows a control for attachments only where the school takes files of that kind. */
@Directive({
  selector: '[show-if-s3-enabled]',
  host: { '[hidden]': 'hidden()' },
})
export class ShowIfS3Enabled {
  private readonly uploads = inject(UploadProvider);

  readonly s3PolicyConfig = input<{ groupName?: string; attachmentName?: string }>({});
  protected readonly hidden = signal(true);

  constructor() {
    toObservable(this.s3PolicyConfig)
      .pipe(
        switchMap(({ groupName, attachmentName }) =>
          this.uploads.getS3Details(groupName, attachmentName).pipe(catchError(() => of(null))),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((reply: S3UploadPolicy | null) => {
        if (!reply) this.hidden.set(true);
        else if (reply.success === true || reply.succes === true) this.hidden.set(false);
      });
  }
}
