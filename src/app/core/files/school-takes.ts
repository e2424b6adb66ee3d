import { inject, Signal, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { fromEvent, retry, switchMap, tap } from 'rxjs';
import { UploadProvider } from './upload.provider';

interface FileKind {
  groupName?: string;
  attachmentName?: string;
}

/** Whether the school takes files of a kind; no, until it has said so. */
export function schoolTakes(kind: Signal<FileKind>): Signal<boolean> {
  const uploads = inject(UploadProvider);
  const taken = signal(false);
  toObservable(kind)
    .pipe(
      switchMap(({ groupName, attachmentName }) =>
        uploads
          .getS3Details(groupName, attachmentName)
          .pipe(tap({ error: () => taken.set(false) }), askAgainOnEntry()),
      ),
      takeUntilDestroyed(),
    )
    .subscribe(({ success, succes }) => {
      if (success === true || succes === true) taken.set(true);
    });
  return taken;
}

/** Sends a request that failed again when a page is entered: so also once the network is back. */
export const askAgainOnEntry = <Reply>() =>
  retry<Reply>({ delay: () => fromEvent(document, 'ionViewWillEnter', { capture: true }) });
