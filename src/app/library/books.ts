import type { PdfLink } from '../core/files/download';
import { Model } from '../core/models/model';

/** How many books the user has, had, or should have brought back. */
export class LibraryStatistics extends Model {
  declare borrowedBooks?: number | string;
  declare returnedBooks?: number | string;
  declare overdueBooks?: number | string;
}

/** A book that the user has borrowed. Its dates are texts of the school's own. */
export class LibraryBook extends Model {
  declare bookNumber?: string;
  declare title?: string;
  declare issueDate?: string;
  declare dueDate?: string;
  declare returnedDate?: string;
  /** A fine that was paid when it came back. */
  declare paymentReceipt?: {
    finePaid?: string | number;
    receiptNo?: string | number;
    link?: PdfLink;
  } | null;
}

/** A book of the catalogue. */
export class LibrarySearchBook extends Model {
  declare bookNumber?: string;
  declare title?: string;
  declare author?: string;
  /** In the school's own words. */
  declare status?: string;
}
