import { isAndroid } from '../platform/platform';
import { assertReceived, assertSaved, NoFile } from './arrived';
import { DownloadRequest, freeName, phoneName } from './download';
import { transfer } from './transfer';

/** Names of the files that are on their way: two downloads at a time must not meet. */
const given = new Set<string>();

/** Saves a file among the phone's documents, and answers with its address. */
export async function saveOnPhone(request: DownloadRequest): Promise<string> {
  const { fileName, url, headers } = request;
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const directory = Directory.Documents;

  const saveAs = async (name: string) => {
    // Nothing lies in a folder that is yet to be made.
    const { files } = await Filesystem.readdir({ path: '', directory }).catch(() => ({
      files: [],
    }));
    const free = freeName(name, new Set([...files.map((file) => file.name), ...given]));
    // Some phones take "plan.pdf" for "Plan.pdf". What lies there must neither be replaced nor deleted.
    const isThere = await Filesystem.stat({ path: free, directory }).then(
      () => true,
      () => false,
    );
    const path = isThere ? `${Date.now()}_${free}` : free;
    given.add(path);
    try {
      // Phones refuse addresses with blanks or letters that are not encoded.
      const encodedUrl = new URL(url, document.baseURI).href;
      const address = await transfer({ path, directory }, { url: encodedUrl, headers });
      await assertSaved(request, { path, directory });
      return address;
    } catch (error) {
      // Its beginning would look like the whole.
      await Filesystem.deleteFile({ path, directory }).catch(() => undefined);
      throw error;
    } finally {
      given.delete(path);
    }
  };

  const name = phoneName(fileName);
  return saveAs(name).catch((error: NoFile | { data?: { httpStatus?: number } }) => {
    if (!isAndroid() || error instanceof NoFile || error.data?.httpStatus) throw error;
    // Files of an earlier installation keep their names taken, although the app can't see them.
    return saveAs(`${Date.now()}_${name}`);
  });
}

export async function saveInBrowser(request: DownloadRequest): Promise<string> {
  const { fileName, url, headers } = request;
  // A page may not send this header, but it may set the cookie.
  if (headers?.['Cookie']) document.cookie = `${headers['Cookie']}; path=/; max-age=60`;
  const reply = await fetch(url, { headers });
  if (!reply.ok) throw new Error(`${reply.status} ${url}`);
  const file = await reply.blob();
  await assertReceived(request, file);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return link.href;
}
