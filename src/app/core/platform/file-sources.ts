import { Service } from '@angular/core';
import type { MediaResult } from '@capacitor/camera';
import { getMimeTypeFromFileName } from '../files/mime-types';

export interface PickedFile {
  name: string;
  type: string;
  /** 0 where the phone does not tell it before the file is read. */
  size: number;
  /** Fails when the phone can't read the file, as when it lies elsewhere and the network is gone. */
  read: () => Promise<Blob>;
}

/** Where files come from: the phone's documents, its photos and its camera. All answer nothing when the user backs out. */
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
        // Not every app on a phone tells the type of the files that it hands out.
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
  // iPhones answer with status 0 for films and sounds. A missing file fails in `fetch` there.
  if (!reply.ok && reply.status !== 0) throw new Error(`${reply.status} ${address}`);
  return reply.blob();
}

/** The plug-ins report a user who changed his mind as an error. */
async function unlessCanceled<Result>(pick: () => Promise<Result>): Promise<Result | undefined> {
  try {
    return await pick();
  } catch (error) {
    if (/cancel/i.test(String(error))) return undefined;
    throw error;
  }
}
