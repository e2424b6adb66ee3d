import { inject, Service } from '@angular/core';
import { identity, lastValueFrom, map } from 'rxjs';
import { Downloader } from '../core/files/downloader';
import { getMimeTypeFromFileName } from '../core/files/mime-types';
import { CommonService, ToastLook } from '../core/feedback/common.service';
import { FailureRules, Failures } from '../core/loading/failures.service';
import { Refusal } from '../core/http/reply';
import { isAndroid } from '../core/platform/platform';
import { assertStatus, StudentDocService, StudentDocument } from './student-doc.service';

export interface SavedFile {
  address: string;
  contentType: string;
}

type Colour = 'primary' | 'success' | 'warning' | 'danger';

const DURATION = 2000;
const lookOf = (color: Colour): ToastLook => ({ position: 'bottom', color, duration: DURATION });

/** Failure rules for the document pages: whatever the status, the toast shows a `student-document` text. */
export const failure = (
  text: string | ((status?: number) => string),
  colour: Colour = 'danger',
): FailureRules => ({
  forbidden: 'stay',
  toast: (_, status) => `student-document.${typeof text === 'string' ? text : text(status)}`,
  look: lookOf(colour),
});

/** Actions that the lists and the preview share. */
@Service()
export class DocumentActions {
  private readonly service = inject(StudentDocService);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly downloader = inject(Downloader);
  /** Ignores a second tap. The downloader can't do that, because each tap gets a new address. */
  private readonly runningDownloads = new Set<string>();

  /** Shows a toast with a `student-document` text. */
  showToast(text: string, colour: Colour): void {
    void this.common.presentToast(`student-document.${text}`, DURATION, lookOf(colour));
  }

  /** Returns the saved file, or undefined if there is none. A failed download shows a toast. */
  async downloadDocument(document: StudentDocument): Promise<SavedFile | undefined> {
    const id = String(document.id);
    if (this.runningDownloads.has(id)) return undefined;
    this.runningDownloads.add(id);
    try {
      if (isAndroid()) this.showToast('getting_download_link', 'primary');
      const { url, fileName } = await lastValueFrom(
        this.service.studentDocDownload(document.id).pipe(
          map((reply) => {
            const { download_url: url, filename } = assertStatus(reply);
            if (!url) throw new Refusal(reply);
            return { url, fileName: filename || document.attachment_name };
          }),
          isAndroid() ? identity : this.common.whileLoading('Getting download URL'),
        ),
      );
      const address = await this.downloader.downloadWithNotice({ fileName, url }, undefined, () =>
        this.showToast('download_failed', 'primary'),
      );
      return address ? { address, contentType: getMimeTypeFromFileName(fileName) } : undefined;
    } catch (error) {
      const text = (status?: number) => (status === undefined ? 'no_file_url' : 'no_download_url');
      this.failures.show(error, failure(text, 'primary'));
      return undefined;
    } finally {
      this.runningDownloads.delete(id);
    }
  }
}
