import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill';

void prepareZXingModule({
  // Loads the file from the app. The default is a CDN.
  overrides: { locateFile: (file: string) => `/barcodes/${file}` },
  fireImmediately: true,
});

const detector = new BarcodeDetector({
  formats: [
    'aztec',
    'codabar',
    // Not "code_39", which includes codes for medicines: some numbers with six digits are also such a code.
    'code_39_standard',
    'code_39_extended',
    'code_93',
    'code_128',
    'data_matrix',
    'ean_8',
    'ean_13',
    'itf',
    'maxi_code',
    'pdf417',
    'qr_code',
    'databar',
    'databar_expanded',
    'upc_a',
    'upc_e',
  ],
});

/** Replies to each picture with the text of its code, or with undefined. */
addEventListener('message', ({ data }: MessageEvent<ImageData>) => {
  // `reportError` calls `onerror` in the page. A rejected promise would not.
  detector.detect(data).then(([code]) => postMessage(code?.rawValue), reportError);
});
