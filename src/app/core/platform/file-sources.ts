import { Service } from '@angular/core';
import type { MediaResult } from '@capacitor/camera';
import { getMimeTypeFromFileName } from '../files/mime-types';

export interface PickedFile {
  name: string;
  type: string;
  /** 0 if the phone doesn't tell the size before the app reads the file. */
  size: number;
  /** Fails if the phone can't read the file, for example if it is in the cloud and there is no network. */
  read: () => Promise<Blob>;
}

/**
 * The phone's documents, photos, camera and barcode scanner. All methods return undefined if the user
 * cancels. Pages use `FileProvider`, which also checks the files.
 */
@Service()
export class FileSources {
  pickDocument(): Promise<PickedFile | undefined> {
    return unlessCanceled(async () => {
      const { FilePicker } = await import('@capawesome/capacitor-file-picker');
      const { files } = await FilePicker.pickFiles({ limit: 1 });
      const file = files[0];
      if (!file) return undefined;
      const { name, size, blob } = file;
      return {
        name,
        // Some apps on the phone don't tell the type of their files.
        type: file.mimeType || getMimeTypeFromFileName(name),
        size,
        read: () => (blob ? Promise.resolve(blob) : read(file.webPath ?? file.path)),
      };
    });
  }

  pickPhoto(): Promise<PickedFile | undefined> {
    return unlessCanceled(async () => {
      const { Camera } = await import('@capacitor/camera');
      const { results } = await Camera.chooseFromGallery({
        quality: 100,
        editable: 'in-app',
        includeMetadata: true,
        limit: 1,
      });
      return results[0] && photo(results[0]);
    });
  }

  takePhoto(): Promise<PickedFile | undefined> {
    return unlessCanceled(async () => {
      const { Camera } = await import('@capacitor/camera');
      return photo(
        await Camera.takePhoto({
          quality: 100,
          editable: 'in-app',
          correctOrientation: true,
          includeMetadata: true,
          webUseInput: true,
        }),
      );
    });
  }

  scanBarcode(): Promise<string | undefined> {
    return unlessCanceled(async () => {
      const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } =
        await import('@capacitor/barcode-scanner');
      const { ScanResult } = await CapacitorBarcodeScanner.scanBarcode({
        hint: CapacitorBarcodeScannerTypeHint.ALL,
      });
      return ScanResult || undefined;
    });
  }
}

function photo({ uri, webPath, metadata }: MediaResult): PickedFile {
  const format = metadata?.format ?? 'jpeg';
  const name = uri?.split('/').at(-1);
  return {
    name: name?.includes('.') ? name : `photo_${Date.now()}.${format}`,
    type: `image/${format === 'jpg' ? 'jpeg' : format}`,
    size: metadata?.size ?? 0,
    read: () => read(webPath ?? uri),
  };
}

async function read(address = ''): Promise<Blob> {
  const { Capacitor } = await import('@capacitor/core');
  const reply = await fetch(Capacitor.convertFileSrc(address));
  // For videos and sounds, iPhones return the status 0. There, `fetch` itself fails for a missing file.
  if (!reply.ok && reply.status !== 0) throw new Error(`${reply.status} ${address}`);
  return reply.blob();
}

/** Returns undefined if the user cancels. The plug-ins report this as an error. */
async function unlessCanceled<Result>(pick: () => Promise<Result>): Promise<Result | undefined> {
  try {
    return await pick();
  } catch (error) {
    if (/cancel/i.test(String(error))) return undefined;
    throw error;
  }
}
