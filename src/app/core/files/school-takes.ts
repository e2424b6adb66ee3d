import { computed, inject, Signal, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { firstValueFrom, fromEvent, retry, switchMap, tap } from 'rxjs';
import { Failures } from '../loading/failures.service';
import { UploadProvider } from './upload.provider';

interface FileKind {
  groupName?: string;
  attachmentName?: string;
}

export interface SchoolTakes {
  /** No, until the school has said so; yes, where it could not be asked. */
  readonly taken: Signal<boolean>;
  /** For a tap: asks again where there is no answer yet, and tells when there is none again. */
  ask(): Promise<boolean>;
}

/** Whether the school takes files of a kind. */
export function schoolTakes(kind: Signal<FileKind>): SchoolTakes {
  const uploads = inject(UploadProvider);
  const failures = inject(Failures);
  const answer = signal<'yes' | 'no' | 'unknown'>('no');
  const taken = computed(() => answer() !== 'no');
  const request = ({ groupName, attachmentName }: FileKind) =>
    uploads.getS3Details(groupName, attachmentName).pipe(
      tap({
        next: (reply) => {
          if (reply?.success === true || reply?.succes === true) answer.set('yes');
          else if (answer() === 'unknown') answer.set('no');
        },
        error: () => answer.set('unknown'),
      }),
    );

  toObservable(kind)
    .pipe(
      switchMap((kind) => request(kind).pipe(retryOnEntry())),
      takeUntilDestroyed(),
    )
    .subscribe();
  return {
    taken,
    ask: async () => {
      try {
        if (answer() === 'unknown') await firstValueFrom(request(kind()));
        return taken();
      } catch (error) {
        failures.show(error, { forbidden: 'stay' });
        return false;
      }
    },
  };
}

/** Sends a request that failed again when a page is entered: so also once the network is back. */
export const retryOnEntry = <Reply>() =>
  retry<Reply>({ delay: () => fromEvent(document, 'ionViewWillEnter', { capture: true }) });
