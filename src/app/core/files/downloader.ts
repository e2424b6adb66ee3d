import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { defer, lastValueFrom } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { LocalNotifications } from '../platform/local-notifications';
import { isAndroid, isPhone } from '../platform/platform';
import { Texts } from '../texts/texts.service';
import { DownloadRequest } from './download';
import { getMimeTypeFromFileName } from './mime-types';
import { saveInBrowser, saveOnPhone } from './save-file';

/** A saved file, as its notification holds it. */
interface SavedFile {
  file: string;
  mimeType: string;
}

const savedFile = ({ fileName, mimeType }: DownloadRequest, file: string): SavedFile => ({
  file,
  mimeType: mimeType || getMimeTypeFromFileName(fileName),
});

const TOAST_TIME = 3000;

/** Saves files from servers where the user finds them again, and opens them. */
@Service()
export class Downloader {
  private readonly common = inject(CommonService);
  private readonly notifications = inject(LocalNotifications);
  private readonly texts = inject(Texts);
  private readonly router = inject(Router);
  /** Addresses of the files that are on their way. */
  private readonly underWay = new Set<string>();

  constructor() {
    if (isAndroid())
      this.notifications.downloadTapped.subscribe((saved) => {
        if (saved) void this.show(saved as SavedFile);
      });
  }

  /**
   * Downloads with everything that the user is to see of it: a word at the start, the file at the
   * end, or why it didn't come. `loader` is the loader's text, such as "Downloading report".
   * Answers with the saved file's address, for `openFile`, or with nothing.
   */
  async downloadWithNotice(
    request: DownloadRequest,
    loader = 'Downloading attachment',
  ): Promise<string | undefined> {
    if (isAndroid()) void this.common.presentToast('toast.downloading', TOAST_TIME);
    // An impatient tap is answered, but the file comes once.
    if (this.underWay.has(request.url)) return undefined;
    this.underWay.add(request.url);
    try {
      if (isAndroid()) return await this.saveBehindPages(request);
      const file = await lastValueFrom(
        defer(() => save(request)).pipe(this.common.whileLoading(loader)),
      );
      if (isPhone()) await this.show(savedFile(request, file));
      return file;
    } catch {
      void this.common.presentToast('toast.download_failed', TOAST_TIME);
      return undefined;
    } finally {
      this.underWay.delete(request.url);
    }
  }

  /** Fails when no app on the phone can show the file. */
  async openFile(filePath: string, contentType: string): Promise<void> {
    const { FileOpener } = await import('@capacitor-community/file-opener');
    const open = () => FileOpener.open({ filePath, contentType });
    // The first try may come too early for the viewer.
    await open().catch(open);
  }

  private show({ file, mimeType }: SavedFile): Promise<void> {
    return this.openFile(file, mimeType).catch(
      () => void this.common.presentToast('toast.download_not_opened', TOAST_TIME),
    );
  }

  /**
   * No loader bars the user's way on Android. When it takes longer than the toast, the phone's
   * notifications tell how it goes; who has gone on meanwhile opens the file from there.
   */
  private async saveBehindPages(request: DownloadRequest): Promise<string> {
    const id = 2 + Math.floor(Math.random() * 1e9);
    const notify = (text: string, data?: SavedFile) =>
      void this.notifications.showDownload(
        id,
        { title: request.fileName, body: this.texts.get(text), data },
        this.texts.get('attachment.downloads'),
      );
    let takesLong = false;
    const waiting = setTimeout(() => {
      takesLong = true;
      notify('toast.downloading');
    }, TOAST_TIME);
    const page = this.router.lastSuccessfulNavigation();
    try {
      const file = await save(request);
      const saved = savedFile(request, file);
      const isWaitedFor = this.router.lastSuccessfulNavigation() === page && !document.hidden;
      if (takesLong || !isWaitedFor) notify('toast.downloaded', saved);
      if (isWaitedFor) await this.show(saved);
      return file;
    } catch (error) {
      if (takesLong) notify('toast.download_failed');
      throw error;
    } finally {
      clearTimeout(waiting);
    }
  }
}

const save = (request: DownloadRequest) =>
  isPhone() ? saveOnPhone(request) : saveInBrowser(request);
