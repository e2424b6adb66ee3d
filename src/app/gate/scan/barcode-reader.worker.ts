import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill';

void prepareZXingModule({
  // By itself it would come from a foreign host.
  overrides: { locateFile: (file: string) => `/barcodes/${file}` },
  fireImmediately: true,
});

const detector = new BarcodeDetector({
  formats: [
    'aztec',
    'codabar',
    'code_39',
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

/** Answers each picture with the text of the code in it, or with nothing. */
addEventListener('message', ({ data }: MessageEvent<ImageBitmap>) => {
  // An error reaches the page only as one of the worker itself.
  detector.detect(data).then(([code]) => postMessage(code?.rawValue), reportError);
});
