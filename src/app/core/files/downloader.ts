import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { defer, lastValueFrom } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { LocalNotifications } from '../platform/local-notifications';
import { isAndroid, isPhone } from '../platform/platform';
import { SchoolService } from '../school/school.service';
import { Texts } from '../texts/texts.service';
import { DownloadRequest, plainName } from './download';
import { getMimeTypeFromFileName, UNKNOWN_TYPE } from './mime-types';
import { saveInBrowser, saveOnPhone } from './save-file';

/** A saved file. The notification of a download contains it. */
interface SavedFile {
  file: string;
  mimeType: string;
}

const typeOf = ({ fileName, mimeType }: DownloadRequest): string =>
  mimeType || getMimeTypeFromFileName(fileName);

const TOAST_TIME = 3000;

/**
 * Downloads files to a place where the user finds them again, and opens them:
 * `void this.downloader.downloadWithNotice({ fileName, url })`.
 */
@Service()
export class Downloader {
  private readonly common = inject(CommonService);
  private readonly notifications = inject(LocalNotifications);
  private readonly texts = inject(Texts);
  private readonly router = inject(Router);
  private readonly school = inject(SchoolService);
  /** The addresses of the downloads in flight. */
  private readonly urlsInFlight = new Set<string>();

  constructor() {
    if (isAndroid())
      this.notifications.downloadTapped.subscribe((saved) => {
        const { file, mimeType } = Object(saved) as SavedFile;
        if (file) void this.openFile(file, mimeType);
      });
  }

  /**
   * Downloads a file, shows the progress and opens the file. A failure shows a toast, or calls `showFailure`.
   * `loader` is the loader's text, such as "Downloading report". Returns the saved file's address for
   * `openFile`, or undefined if there is none.
   */
  async downloadWithNotice(
    asked: DownloadRequest,
    loader = 'Downloading attachment',
    showFailure = (): void => void this.common.presentToast('toast.download_failed', TOAST_TIME),
  ): Promise<string | undefined> {
    const request: DownloadRequest = {
      ...asked,
      // A server's record may lack the name, or have a number as its name.
      fileName: String(asked.fileName ?? ''),
      // Send the user's session only to the school's own servers.
      headers: this.school.owns(asked.url) ? asked.headers : undefined,
    };
    if (isAndroid()) void this.common.presentToast('toast.downloading', TOAST_TIME);
    // On Android, a second tap shows the toast again. The download starts only once.
    if (this.urlsInFlight.has(request.url)) return undefined;
    this.urlsInFlight.add(request.url);
    try {
      if (isAndroid()) return await this.saveInBackground(request);
      const file = await lastValueFrom(
        defer(() => save(request)).pipe(this.common.whileLoading(loader)),
      );
      if (isPhone()) await this.openFile(file, typeOf(request));
      return file;
    } catch {
      showFailure();
      return undefined;
    } finally {
      this.urlsInFlight.delete(request.url);
    }
  }

  /** Opens a saved file in another app, or shows a toast if no app can open it. */
  async openFile(filePath: string, mimeType: string): Promise<void> {
    if (!isPhone()) return void window.open(filePath);
    const { FileOpener } = await import('@capacitor-community/file-opener');
    // Without a type, the phone finds an app by the ending of the file name. It knows more types than we do.
    const contentType = mimeType === UNKNOWN_TYPE && /\.\w+$/.test(filePath) ? '' : mimeType;
    const open = () => FileOpener.open({ filePath, contentType });
    // The other app may not be ready at the first try.
    await open()
      .catch(open)
      .catch(() => void this.common.presentToast('toast.download_not_opened', TOAST_TIME));
  }

  /**
   * On Android, a download shows no loader, so that the user can go on. If it takes longer than the toast
   * is visible, notifications show its state. If the user has left the page or the app meanwhile, the file
   * doesn't open by itself. The user opens it from the notification.
   */
  private async saveInBackground(request: DownloadRequest): Promise<string> {
    const id = 2 + Math.floor(Math.random() * 1e9);
    const notify = (text: string, data?: SavedFile) =>
      void this.notifications
        .showDownload(
          id,
          { title: plainName(request.fileName), body: this.texts.get(text), data },
          this.texts.get('attachment.downloads'),
        )
        // The user may have forbidden notifications.
        .catch(() => undefined);
    let isSlow = false;
    const timer = setTimeout(() => {
      isSlow = true;
      notify('toast.downloading');
    }, TOAST_TIME);
    const page = this.router.lastSuccessfulNavigation();
    try {
      const file = await save(request).finally(() => clearTimeout(timer));
      const isUserWaiting = this.router.lastSuccessfulNavigation() === page && !document.hidden;
      if (isSlow || !isUserWaiting) notify('toast.downloaded', { file, mimeType: typeOf(request) });
      if (isUserWaiting) await this.openFile(file, typeOf(request));
      return file;
    } catch (error) {
      if (isSlow) notify('toast.download_failed');
      throw error;
    }
  }
}

const save = (request: DownloadRequest) =>
  isPhone() ? saveOnPhone(request) : saveInBrowser(request);
