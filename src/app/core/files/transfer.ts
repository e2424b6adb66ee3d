import type { DownloadFileOptions } from '@capacitor/file-transfer';
import type { Directory } from '@capacitor/filesystem';
import { isAndroid } from '../platform/platform';

/** Downloads a file into a folder of the phone. Returns the file's address. */
export async function transfer(
  place: { path: string; directory: Directory },
  options: Omit<DownloadFileOptions, 'path'>,
): Promise<string> {
  const { Filesystem } = await import('@capacitor/filesystem');
  const { FileTransfer } = await import('@capacitor/file-transfer');
  const { uri } = await Filesystem.getUri(place);
  // Android doesn't decode the path: "%D8%AE" would become the file's name. iPhones need it encoded.
  const path = isAndroid() ? decodeURIComponent(uri).replace('file://', '') : uri;
  await FileTransfer.downloadFile({ ...options, path });
  return uri;
}
