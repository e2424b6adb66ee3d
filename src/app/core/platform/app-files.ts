import { Service } from '@angular/core';
import { assertReceived, assertSaved } from '../files/arrived';
import { transfer } from '../files/transfer';
import { isPhone } from './platform';

/** Tells how much of a file has arrived, from 0 to 1; nothing where the server does not tell its size. */
type Progress = (part: number) => void;

/**
 * Files in the app's own folder, where no other app sees them; each is known by its name. An update of
 * the app may move the folder, so keep names, not addresses. A browser keeps them in its cache.
 */
@Service()
export class AppFiles {
  private readonly folder = isPhone() ? phoneFolder : browserFolder;

  /** Resolves with the file's address. What lay under its name stays until all has arrived. */
  save(name: string, url: string, progress: Progress): Promise<string> {
    return this.folder.save(name, new URL(url, document.baseURI).href, progress);
  }

  async has(name: string): Promise<boolean> {
    // Without a name it would be the folder, which the phone deletes with all that is in it.
    return !!name && this.folder.has(name);
  }

  /** One that is not there counts as deleted. */
  async delete(name: string): Promise<void> {
    if (await this.has(name)) await this.folder.delete(name);
  }

  /** The address for a player or a picture on a page. */
  sourceOf(name: string): Promise<string> {
    return this.folder.sourceOf(name);
  }
}

const onPhone = async () => {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  // On an iPhone, users see the files in `Directory.Data`, and it is backed up.
  return { Filesystem, directory: Directory.LibraryNoCloud };
};

const phoneFolder = {
  async save(name: string, url: string, progress: Progress): Promise<string> {
    const { FileTransfer } = await import('@capacitor/file-transfer');
    const { Filesystem, directory } = await onPhone();
    const part = `${name}.part`;
    const listener = await FileTransfer.addListener('progress', (status) => {
      if (status.url === url && status.contentLength > 0)
        progress(status.bytes / status.contentLength);
    });
    try {
      await transfer({ path: part, directory }, { url, progress: true });
      await assertSaved({ fileName: name }, { path: part, directory });
      await Filesystem.rename({
        from: part,
        to: name,
        directory,
        toDirectory: directory,
      });
      return (await Filesystem.getUri({ path: name, directory })).uri;
    } catch (error) {
      await Filesystem.deleteFile({ path: part, directory }).catch(() => undefined);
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
    await assertReceived({ fileName: name }, file);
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
