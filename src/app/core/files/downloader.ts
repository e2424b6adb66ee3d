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

/** A saved file, as its notification holds it. */
interface SavedFile {
  file: string;
  mimeType: string;
}

const typeOf = ({ fileName, mimeType }: DownloadRequest): string =>
  mimeType || getMimeTypeFromFileName(fileName);

const TOAST_TIME = 3000;

/** Saves files from servers where the user finds them again, and opens them. */
@Service()
export class Downloader {
  private readonly common = inject(CommonService);
  private readonly notifications = inject(LocalNotifications);
  private readonly texts = inject(Texts);
  private readonly router = inject(Router);
  private readonly school = inject(SchoolService);
  /** Addresses of the files that are on their way. */
  private readonly underWay = new Set<string>();

  constructor() {
    if (isAndroid())
      this.notifications.downloadTapped.subscribe((saved) => {
        const { file, mimeType } = Object(saved) as SavedFile;
        if (file) void this.openFile(file, mimeType);
      });
  }

  /**
   * Downloads with everything that the user is to see of it: a word at the start, the file at the
   * end, or why it didn't come. `loader` is the loader's text, such as "Downloading report";
   * `tellFailure` shows a toast of the page's own.
   * Answers with the saved file's address, for `openFile`, or with nothing.
   */
  async downloadWithNotice(
    asked: DownloadRequest,
    loader = 'Downloading attachment',
    tellFailure = (): void => void this.common.presentToast('toast.download_failed', TOAST_TIME),
  ): Promise<string | undefined> {
    const request: DownloadRequest = {
      ...asked,
      // Records may lack it, or hold a number.
      fileName: String(asked.fileName ?? ''),
      // The user's session at the school is for the school alone.
      headers: this.school.owns(asked.url) ? asked.headers : undefined,
    };
    if (isAndroid()) void this.common.presentToast('toast.downloading', TOAST_TIME);
    // An impatient tap is answered, but the file comes once.
    if (this.underWay.has(request.url)) return undefined;
    this.underWay.add(request.url);
    try {
      if (isAndroid()) return await this.saveBehindPages(request);
      const file = await lastValueFrom(
        defer(() => save(request)).pipe(this.common.whileLoading(loader)),
      );
      if (isPhone()) await this.openFile(file, typeOf(request));
      return file;
    } catch {
      tellFailure();
      return undefined;
    } finally {
      this.underWay.delete(request.url);
    }
  }

  /** Shows a saved file, or says that nothing on the phone can. */
  async openFile(filePath: string, mimeType: string): Promise<void> {
    if (!isPhone()) return void window.open(filePath);
    const { FileOpener } = await import('@capacitor-community/file-opener');
    // Without a type, the phone finds an app by the file's ending. It knows more endings than we do.
    const contentType = mimeType === UNKNOWN_TYPE && /\.\w+$/.test(filePath) ? '' : mimeType;
    const open = () => FileOpener.open({ filePath, contentType });
    // The first try may come too early for the viewer.
    await open()
      .catch(open)
      .catch(() => void this.common.presentToast('toast.download_not_opened', TOAST_TIME));
  }

  /**
   * No loader bars the user's way on Android. When it takes longer than the toast, the phone's
   * notifications tell how it goes; who has gone on meanwhile opens the file from there.
   */
  private async saveBehindPages(request: DownloadRequest): Promise<string> {
    const id = 2 + Math.floor(Math.random() * 1e9);
    const notify = (text: string, data?: SavedFile) =>
      void this.notifications
        .showDownload(
          id,
          { title: plainName(request.fileName), body: this.texts.get(text), data },
          this.texts.get('attachment.downloads'),
        )
        // Not everybody allows them.
        .catch(() => undefined);
    let takesLong = false;
    const waiting = setTimeout(() => {
      takesLong = true;
      notify('toast.downloading');
    }, TOAST_TIME);
    const page = this.router.lastSuccessfulNavigation();
    try {
      const file = await save(request).finally(() => clearTimeout(waiting));
      const isWaitedFor = this.router.lastSuccessfulNavigation() === page && !document.hidden;
      if (takesLong || !isWaitedFor)
        notify('toast.downloaded', { file, mimeType: typeOf(request) });
      if (isWaitedFor) await this.openFile(file, typeOf(request));
      return file;
    } catch (error) {
      if (takesLong) notify('toast.download_failed');
      throw error;
    }
  }
}

const save = (request: DownloadRequest) =>
  isPhone() ? saveOnPhone(request) : saveInBrowser(request);
