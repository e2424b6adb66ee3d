import { isAndroid } from '../platform/platform';
import { verifyBlob, verifySavedFile, WrongFile } from './verify-download';
import { DownloadRequest, freeName, phoneName } from './download';
import { transfer } from './transfer';

/** The names of the downloads in flight, so that two downloads never use the same name. */
const namesInFlight = new Set<string>();

/** Saves a file in the phone's documents. Returns its address. */
export async function saveOnPhone(request: DownloadRequest): Promise<string> {
  const { fileName, url, headers } = request;
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const directory = Directory.Documents;
  // Android 10 and older ask the user. Without this, each call below would ask again after a refusal.
  const { publicStorage } = await Filesystem.requestPermissions();
  if (publicStorage !== 'granted') throw new Error('The user has refused access to the documents.');

  const saveAs = async (name: string) => {
    // This fails if the folder doesn't exist yet. Then there are no files.
    const { files } = await Filesystem.readdir({ path: '', directory }).catch(() => ({
      files: [],
    }));
    const free = freeName(name, new Set([...files.map((file) => file.name), ...namesInFlight]));
    // For some phones, "plan.pdf" and "Plan.pdf" are the same file. Don't replace the old one.
    const exists = await Filesystem.stat({ path: free, directory }).then(
      () => true,
      () => false,
    );
    const path = exists ? `${Date.now()}_${free}` : free;
    namesInFlight.add(path);
    try {
      // Phones refuse addresses with spaces or letters that are not encoded.
      const encodedUrl = new URL(url, document.baseURI).href;
      const address = await transfer({ path, directory }, { url: encodedUrl, headers });
      await verifySavedFile(request, { path, directory });
      return address;
    } catch (error) {
      // An incomplete file would look like a complete one.
      await Filesystem.deleteFile({ path, directory }).catch(() => undefined);
      throw error;
    } finally {
      namesInFlight.delete(path);
    }
  };

  const name = phoneName(fileName);
  return saveAs(name).catch((error: WrongFile | { data?: { httpStatus?: number } }) => {
    if (!isAndroid() || error instanceof WrongFile || error.data?.httpStatus) throw error;
    // Files from an earlier installation still use their names, but the app can't see these files.
    return saveAs(`${Date.now()}_${name}`);
  });
}

/** Saves a file as a download of the browser. Returns its address. */
export async function saveInBrowser(request: DownloadRequest): Promise<string> {
  const { fileName, url, headers } = request;
  // Browsers don't let a page send this header, but the page may set the cookie.
  if (headers?.['Cookie']) document.cookie = `${headers['Cookie']}; path=/; max-age=60`;
  const reply = await fetch(url, { headers });
  if (!reply.ok) throw new Error(`${reply.status} ${url}`);
  const file = await reply.blob();
  await verifyBlob(request, file);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return link.href;
}
