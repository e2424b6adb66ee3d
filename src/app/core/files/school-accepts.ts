import { computed, inject, Signal, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { firstValueFrom, fromEvent, retry, switchMap, tap } from 'rxjs';
import { Failures } from '../loading/failures.service';
import { UploadProvider } from './upload.provider';

interface FileKind {
  groupName?: string;
  attachmentName?: string;
  /** Everybody can open the files, such as images in a text. */
  isPublic?: true;
}

export interface SchoolAccepts {
  /** True until the school has replied for the first time. */
  readonly isLoading: Signal<boolean>;
  /** False until the school has replied. True if the request failed, so that the user can try it. */
  readonly accepted: Signal<boolean>;
  /** Call it when the user wants to attach a file. If the request failed before, this repeats it. */
  ask(): Promise<boolean>;
}

/**
 * Asks whether the school accepts files of a kind: `schoolAccepts(signal({ groupName: 'visitor_record' }))`.
 * `<attachment-field>` does this by itself.
 */
export function schoolAccepts(kind: Signal<FileKind>): SchoolAccepts {
  const uploads = inject(UploadProvider);
  const failures = inject(Failures);
  const answer = signal<'loading' | 'yes' | 'no' | 'unknown'>('loading');
  const accepted = computed(() => answer() === 'yes' || answer() === 'unknown');
  const request = ({ groupName, attachmentName, isPublic }: FileKind) =>
    uploads.getS3Details(groupName, attachmentName, isPublic && { is_public: isPublic }).pipe(
      tap({
        next: (reply) => {
          if (reply?.success === true || reply?.succes === true) answer.set('yes');
          else if (answer() !== 'yes') answer.set('no');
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
    isLoading: computed(() => answer() === 'loading'),
    accepted,
    ask: async () => {
      try {
        if (answer() === 'unknown') await firstValueFrom(request(kind()));
        return accepted();
      } catch (error) {
        failures.show(error, { forbidden: 'stay' });
        return false;
      }
    },
  };
}

/** Repeats a failed request when the user enters a page. This includes the return from the offline page. */
const retryOnEntry = <Reply>() =>
  retry<Reply>({ delay: () => fromEvent(document, 'ionViewWillEnter', { capture: true }) });
