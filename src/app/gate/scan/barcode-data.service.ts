import { Service } from '@angular/core';
import { Subject } from 'rxjs';

/** Passes scanned codes from the scan page to the open forms. */
@Service()
export class BarcodeDataService {
  private readonly codes = new Subject<string>();
  readonly barcode$ = this.codes.asObservable();

  sendBarcode(code: string): void {
    this.codes.next(code);
  }
}
