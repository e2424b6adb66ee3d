import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, map, Observable, switchMap, throwError, timeout, TimeoutError } from 'rxjs';
import { formatFileSize } from '../files/file-size';
import { getMimeType } from '../files/mime-types';
import { S3UploadPolicy, storageReply, UploadProvider } from '../files/upload.provider';
import { Id } from '../models/model';
import { AppSettings } from '../settings/app-settings';
import { Texts } from '../texts/texts.service';

const IMAGE_TYPES = ['image/gif', 'image/png', 'image/jpeg', 'image/jpg'];
const STALLED_AFTER = 5000;

export interface UploadedImage {
  /** The address of the image in the text. */
  filelink: string;
  id: Id;
}
type Registration = UploadedImage | { error: string; error_message: string };

/** Uploads an image for a formatted text. If it fails, the message of the error is a text for the user. */
@Service()
export class ImageUpload {
  private readonly http = inject(HttpClient);
  private readonly uploads = inject(UploadProvider);
  private readonly texts = inject(Texts);

  upload(file: File, onProgress: (percent: number) => void): Observable<UploadedImage> {
    const type = file.type || getMimeType(file.name);
    if (!type || !IMAGE_TYPES.includes(type) || !/\.[^.*]+$/.test(file.name))
      return this.fail('editor.not_an_image', { types: IMAGE_TYPES.join(',') });

    const now = Date.now();
    const name = `${now}.${type.split('/').at(-1)}`;
    const key = `temp/${now + Math.floor(Math.random() * 1000)}/${name}`;
    // The permission expires, so each image needs a new one.
    return this.uploads.getS3Details('assignment', 'attachment', { is_public: true }).pipe(
      switchMap((reply) => this.store(file, key, reply?.policy)),
      timeout({ first: 60_000, each: STALLED_AFTER }),
      storageReply(onProgress),
      catchError((error: Error) =>
        error instanceof HttpErrorResponse || error instanceof TimeoutError
          ? this.fail(errorTextFor(error instanceof TimeoutError ? 0 : error.status))
          : throwError(() => error),
      ),
      switchMap(() => this.register(file, name, key)),
    );
  }

  private store(file: File, key: string, policy?: S3UploadPolicy['policy']) {
    // The school accepts no images.
    if (!policy) return this.fail('editor.contact_administrator');
    const limit = Number(policy.max_file_size);
    if (file.size > limit)
      return this.fail('editor.image_too_large', { size: formatFileSize(limit, this.texts) });
    return this.uploads.store(file, key, policy);
  }

  private register(file: File, name: string, key: string): Observable<UploadedImage> {
    const attachment = {
      attachment_name: name,
      attachment_type: file.type,
      attachment_size: file.size,
      attachment_path: key,
    };
    return this.http
      .post<Registration>(`${AppSettings.APP_API_URL}api/redactor/post_upload`, {
        redactor: { images: [{ attachment }] },
      })
      .pipe(
        catchError(() => this.fail('editor.try_later')),
        map((reply) => {
          if ('error' in reply) throw new Error(reply.error_message);
          return reply;
        }),
      );
  }

  private fail(key: string, values?: Record<string, unknown>): Observable<never> {
    return throwError(() => new Error(this.texts.get(key, values)));
  }
}

function errorTextFor(status: number): string {
  if (!status) return 'editor.check_internet';
  return status >= 400 && status < 500 ? 'editor.contact_administrator' : 'editor.try_later';
}
