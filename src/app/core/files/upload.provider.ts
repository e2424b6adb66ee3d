import {
  HttpClient,
  HttpEventType,
  HttpProgressEvent,
  HttpResponse,
  HttpXhrBackend,
} from '@angular/common/http';
import { inject, Service } from '@angular/core';
import {
  defer,
  filter,
  firstValueFrom,
  merge,
  Observable,
  switchMap,
  takeUntil,
  tap,
  timeout,
} from 'rxjs';
import { TopicBus } from '../bus/topic-bus';
import { AppSettings } from '../settings/app-settings';
import { AttachmentFile } from './attachment-file';

/** The permission to upload one file to the school's storage. */
export interface S3UploadPolicy {
  success?: boolean;
  /** Some servers misspell `success`. */
  succes?: boolean;
  policy: Record<string, string> & {
    upload_url: string;
    policy_document: string;
    upload_signature: string;
    max_file_size: string;
  };
}

/** Milliseconds without progress after which an upload fails. */
const STALLED_AFTER = 60_000;

/** The storage's names for fields of the policy. Fields with null are not sent. */
const FORM_NAMES: Record<string, string | null> = {
  upload_signature: 'signature',
  policy_document: 'policy',
  upload_url: null,
  permitted_file_types: null,
  max_file_size: null,
};

/**
 * Uploads files to the school's storage: `await this.uploads.upload2(file, 'leave_attachment')`. The school's
 * server gets only their paths. `<attachment-field>` does all this for a form.
 */
@Service()
export class UploadProvider {
  private readonly http = inject(HttpClient);
  /** Reports the progress of an upload, and sends none of the school's headers to the storage. */
  private readonly storage = new HttpClient(inject(HttpXhrBackend));
  private readonly networkLost = inject(TopicBus).on('event:no_network');

  /** Loads the permission to upload. `group` is what the file belongs to, such as "assignment". */
  getS3Details(
    group = 'message_attachment',
    attachment = 'attachment',
    visibility: { is_public?: true } = {},
  ): Observable<S3UploadPolicy> {
    return this.http.get<S3UploadPolicy>(`${AppSettings.APP_API_URL}api/schools/s3_upload_policy`, {
      params: { ...visibility, model_name: group, attachment_name: attachment },
    });
  }

  /** Resolves with "completed" or rejects with "abort". The fields of `file` contain the progress. */
  async upload2(file: AttachmentFile, group?: string): Promise<'completed'> {
    file.isCanceled.set(false);
    file.uploadProgress.set(0);
    const key = `temp/${Date.now()}/${file.name}`;
    try {
      const reply = await firstValueFrom(
        defer(() => file.read()).pipe(
          switchMap((content) =>
            this.getS3Details(group).pipe(
              switchMap(({ policy }) => this.store(content, key, policy)),
            ),
          ),
          timeout({ each: STALLED_AFTER }),
          storageReply((percent) => file.uploadProgress.set(percent)),
          takeUntil(merge(this.networkLost, file.removed)),
        ),
      );
      file.path = storedPath(reply);
      file.uploadComplete.set(true);
      return 'completed';
    } catch {
      file.isCanceled.set(true);
      // eslint-disable-next-line @typescript-eslint/prefer-promise-reject-errors
      return Promise.reject('abort');
    }
  }

  /** Sends a file to the storage, under `key`. Pipe the result through `storageReply`. */
  store(
    content: Blob,
    key: string,
    policy: S3UploadPolicy['policy'],
  ): Observable<HttpProgressEvent | HttpResponse<string>> {
    const form = new FormData();
    form.append('key', key);
    for (const [field, value] of Object.entries(policy)) {
      const name = field in FORM_NAMES ? FORM_NAMES[field] : field;
      if (name) form.append(name, value);
    }
    // The storage ignores all fields after the file.
    form.append('file', content);
    return this.storage
      .post(policy.upload_url, form, {
        observe: 'events',
        reportProgress: true,
        responseType: 'text',
      })
      .pipe(
        filter(
          (event) =>
            event.type === HttpEventType.UploadProgress || event.type === HttpEventType.Response,
        ),
      );
  }
}

/** Passes the progress of an upload to `onProgress`, and emits only the storage's reply. */
export const storageReply =
  (onProgress: (percent: number) => void) =>
  (
    upload: Observable<HttpProgressEvent | HttpResponse<string>>,
  ): Observable<HttpResponse<string>> =>
    upload.pipe(
      tap((event) => {
        if (event.type === HttpEventType.UploadProgress && event.total)
          onProgress(Math.round((event.loaded / event.total) * 100));
      }),
      filter((event) => event.type === HttpEventType.Response),
    );

function storedPath({ status, body }: HttpResponse<string>): string {
  const xml = new DOMParser().parseFromString(body ?? '', 'text/xml');
  const key = xml.querySelector('parsererror') ? null : xml.querySelector('Key')?.textContent;
  if (!key || (status !== 200 && status !== 201))
    throw new Error('The storage did not take the file.');
  return key;
}
