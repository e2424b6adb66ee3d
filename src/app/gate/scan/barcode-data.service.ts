import { Service } from '@angular/core';
import { Subject } from 'rxjs';

/** Hands what the scan page has read to the forms that are open. */
@Service()
export class BarcodeDataService {
  private readonly codes = new Subject<string>();
  readonly barcode$ = this.codes.asObservable();

  sendBarcode(code: string): void {
    this.codes.next(code);
  }
}
