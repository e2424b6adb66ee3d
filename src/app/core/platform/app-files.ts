import { Service } from '@angular/core';
import { verifyBlob, verifySavedFile } from '../files/verify-download';
import { transfer } from '../files/transfer';
import { isPhone } from './platform';

/** Receives how much of a file has arrived, from 0 to 1. Not called if the server doesn't send the size. */
type Progress = (part: number) => void;

/**
 * Keeps files that only this app can see: `await this.files.save('12.mp4', url, onProgress)`.
 * Store their names, not their addresses, because an update of the app may move the folder. For files that
 * the user wants to open in other apps, use `Downloader`.
 */
@Service()
export class AppFiles {
  private readonly folder = isPhone() ? phoneFolder : browserFolder;

  /** Downloads a file and returns its address. Replaces an older file only after the download is complete. */
  save(name: string, url: string, progress: Progress): Promise<string> {
    return this.folder.save(name, new URL(url, document.baseURI).href, progress);
  }

  async has(name: string): Promise<boolean> {
    // An empty name means the folder itself. `delete` would delete it with all files.
    return !!name && this.folder.has(name);
  }

  /** Deletes a file, if it exists. */
  async delete(name: string): Promise<void> {
    if (await this.has(name)) await this.folder.delete(name);
  }

  /** The address for a `<video>` or an `<img>`. */
  sourceOf(name: string): Promise<string> {
    return this.folder.sourceOf(name);
  }
}

const onPhone = async () => {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  // On an iPhone, the user can see the files in `Directory.Data`, and they are part of the backup.
  return { Filesystem, directory: Directory.LibraryNoCloud };
};

/**
 * The file that is being downloaded. If the phone ends the app meanwhile, the incomplete file stays. The name is
 * always the same, so that the next download finds and removes it.
 */
const INCOMPLETE_FILE = 'incomplete-download';

const phoneFolder = {
  async save(name: string, url: string, progress: Progress): Promise<string> {
    const { FileTransfer } = await import('@capacitor/file-transfer');
    const { Filesystem, directory } = await onPhone();
    const incomplete = { path: INCOMPLETE_FILE, directory };
    const removeIncomplete = () => Filesystem.deleteFile(incomplete).catch(() => undefined);
    const listener = await FileTransfer.addListener('progress', (status) => {
      if (status.url === url && status.contentLength > 0)
        progress(status.bytes / status.contentLength);
    });
    try {
      await removeIncomplete();
      await transfer(incomplete, { url, progress: true });
      await verifySavedFile({ fileName: name }, incomplete);
      await Filesystem.rename({
        from: INCOMPLETE_FILE,
        to: name,
        directory,
        toDirectory: directory,
      });
      return (await Filesystem.getUri({ path: name, directory })).uri;
    } catch (error) {
      await removeIncomplete();
      throw error;
    } finally {
      await listener.remove();
    }
  },

  async has(path: string): Promise<boolean> {
    const { Filesystem, directory } = await onPhone();
    return Filesystem.stat({ path, directory }).then(
      () => true,
      () => false,
    );
  },

  async delete(path: string): Promise<void> {
    const { Filesystem, directory } = await onPhone();
    await Filesystem.deleteFile({ path, directory });
  },

  async sourceOf(path: string): Promise<string> {
    const { Capacitor } = await import('@capacitor/core');
    const { Filesystem, directory } = await onPhone();
    return Capacitor.convertFileSrc((await Filesystem.getUri({ path, directory })).uri);
  },
};

const cache = () => caches.open('app-files');

const browserFolder: typeof phoneFolder = {
  async save(name, url, progress) {
    const reply = await fetch(url);
    if (!reply.ok || !reply.body) throw new Error(`${reply.status} ${url}`);
    const size = Number(reply.headers.get('Content-Length'));
    let received = 0;
    const counted = reply.body.pipeThrough(
      new TransformStream<Uint8Array, Uint8Array>({
        transform(part, stream) {
          received += part.length;
          if (size) progress(received / size);
          stream.enqueue(part);
        },
      }),
    );
    const file = await new Response(counted, { headers: reply.headers }).blob();
    await verifyBlob({ fileName: name }, file);
    await (await cache()).put(`/${name}`, new Response(file));
    return `/${name}`;
  },

  async has(name) {
    return !!(await (await cache()).match(`/${name}`));
  },

  async delete(name) {
    await (await cache()).delete(`/${name}`);
  },

  async sourceOf(name) {
    const file = await (await cache()).match(`/${name}`);
    return URL.createObjectURL(await file!.blob());
  },
};
