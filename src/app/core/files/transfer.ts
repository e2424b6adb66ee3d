import type { DownloadFileOptions } from '@capacitor/file-transfer';
import type { Directory } from '@capacitor/filesystem';
import { isAndroid } from '../platform/platform';

type TransferOptions = Omit<DownloadFileOptions, 'path'>;

/** Downloads a file into a folder of the phone. Returns the file's address. */
export async function transfer(
  place: { path: string; directory: Directory },
  options: TransferOptions,
): Promise<string> {
  const { Filesystem } = await import('@capacitor/filesystem');
  const { FileTransfer } = await import('@capacitor/file-transfer');
  const { uri } = await Filesystem.getUri(place);
  // Android doesn't decode the path: "%D8%AE" would become the file's name. iPhones need it encoded.
  const path = isAndroid() ? decodeURIComponent(uri).replace('file://', '') : uri;
  if (isAndroid()) await removeOlderSession(options);
  await FileTransfer.downloadFile({ ...options, path });
  return uri;
}

/**
 * Capacitor adds the cookies of its web views to each request on Android. After an online exam, the server
 * would get the session of the exam as well as the one in `headers`, and may then find neither.
 */
async function removeOlderSession({ url, headers }: TransferOptions): Promise<void> {
  const [key] = headers?.['Cookie']?.split('=') ?? [];
  if (!key) return;
  const { CapacitorCookies } = await import('@capacitor/core');
  await CapacitorCookies.deleteCookie({ url: new URL(url).origin, key });
}
