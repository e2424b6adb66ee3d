import { inject, Service } from '@angular/core';
import { defer, lastValueFrom } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { isAndroid, isPhone } from '../platform/platform';
import { DownloadRequest, removeSpecialCharacters } from './download';

/** Saves files from servers where the user finds them again, and opens them. */
@Service()
export class Downloader {
  private readonly common = inject(CommonService);
  /** Addresses of the files that are on their way. */
  private readonly underWay = new Set<string>();

  /**
   * Downloads with everything that the user is to see of it: a word at the start, the file at the
   * end, or why it didn't come. `loader` is the loader's text, such as "Downloading report".
   */
  async downloadWithNotice(request: DownloadRequest, loader = 'Downloading attachment') {
    const file = defer(() => this.download(request));
    if (isAndroid()) void this.common.presentToast('toast.downloading', 3000);
    // An impatient tap is answered, but the file comes once.
    if (this.underWay.has(request.url)) return;
    this.underWay.add(request.url);
    try {
      await lastValueFrom(isAndroid() ? file : file.pipe(this.common.whileLoading(loader)));
    } catch (error) {
      void this.common.presentToast((error as Error).message, 3000);
    } finally {
      this.underWay.delete(request.url);
    }
  }

  /** The saved file's address. When it fails, the error's message is the key of a text for the user. */
  async download(request: DownloadRequest): Promise<string> {
    const save = isPhone() ? saveOnPhone : saveInBrowser;
    const file = await save(request).catch(failWith('toast.download_failed'));
    if (isPhone()) await this.openFile(file, request.mimeType);
    return file;
  }

  async openFile(filePath: string, contentType: string): Promise<void> {
    const { FileOpener } = await import('@capacitor-community/file-opener');
    const open = () => FileOpener.open({ filePath, contentType });
    // The first try may come too early for the viewer.
    await open().catch(open).catch(failWith('toast.download_not_opened'));
  }
}

const failWith = (message: string) => (cause: unknown) => {
  throw new Error(message, { cause });
};

async function saveOnPhone({ fileName, url, headers }: DownloadRequest): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const { FileTransfer } = await import('@capacitor/file-transfer');
  const saveAs = async (path: string) => {
    const { uri } = await Filesystem.getUri({ path, directory: Directory.Documents });
    // Phones refuse addresses with blanks or letters that are not encoded.
    await FileTransfer.downloadFile({
      url: new URL(url, document.baseURI).href,
      path: uri,
      headers,
    });
    return uri;
  };
  const name = removeSpecialCharacters(fileName);
  return saveAs(name).catch((error: { data?: { httpStatus?: number } }) => {
    if (!isAndroid() || error.data?.httpStatus) throw error;
    // Files of an earlier installation, or of another app, keep their names taken.
    return saveAs(`${Date.now()}_${name}`);
  });
}

async function saveInBrowser({ fileName, url, headers }: DownloadRequest): Promise<string> {
  // A page may not send this header, but it may set the cookie.
  if (headers?.['Cookie']) document.cookie = `${headers['Cookie']}; path=/; max-age=60`;
  const reply = await fetch(url, { headers });
  if (!reply.ok) throw new Error(`${reply.status} ${url}`);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(await reply.blob());
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return link.href;
}
