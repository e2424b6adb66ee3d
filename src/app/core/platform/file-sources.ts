import { Service } from '@angular/core';
import { getMimeTypeFromFileName } from '../files/mime-types';

export interface PickedFile {
  name: string;
  type: string;
  size: number;
  content: Blob;
}

/** Where files come from: the phone's documents, its photos and its camera. All answer nothing when the user backs out. */
@Service()
export class FileSources {
  /** `check` may throw before the file is read: a film would fill the phone's memory. */
  pickDocument(
    check: (file: Pick<PickedFile, 'type' | 'size'>) => void,
  ): Promise<PickedFile | undefined> {
    return unlessCanceled(async () => {
      const { FilePicker } = await import('@capawesome/capacitor-file-picker');
      const { files } = await FilePicker.pickFiles({ limit: 1 });
      const file = files[0];
      if (!file) return undefined;
      // Not every app on a phone tells the type of the files that it hands out.
      const type = file.mimeType || getMimeTypeFromFileName(file.name);
      check({ type, size: file.size });
      const content = file.blob ?? (await read(file.webPath ?? file.path));
      return { name: file.name, type, size: content.size, content };
    });
  }

  pickPhoto(): Promise<PickedFile | undefined> {
    return unlessCanceled(async () => {
      const { Camera } = await import('@capacitor/camera');
      const { results } = await Camera.chooseFromGallery({
        quality: 100,
        editable: 'in-app',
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

async function photo({ uri, webPath }: { uri?: string; webPath?: string }): Promise<PickedFile> {
  const content = await read(webPath ?? uri);
  const extension = content.type.split('/')[1] ?? 'jpg';
  const name = uri?.split('/').at(-1);
  return {
    name: name?.includes('.') ? name : `photo_${Date.now()}.${extension}`,
    type: content.type,
    size: content.size,
    content,
  };
}

async function read(address = ''): Promise<Blob> {
  const { Capacitor } = await import('@capacitor/core');
  return (await fetch(Capacitor.convertFileSrc(address))).blob();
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
