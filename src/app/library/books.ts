import type { PdfLink } from '../core/files/download';
import { Model } from '../core/models/model';

/** The number of books in each of the user's lists. */
export class LibraryStatistics extends Model {
  declare borrowedBooks?: number | string;
  declare returnedBooks?: number | string;
  declare overdueBooks?: number | string;
}

/** A book that the user has borrowed. The server sends its dates as formatted texts. */
export class LibraryBook extends Model {
  declare bookNumber?: string;
  declare title?: string;
  declare issueDate?: string;
  declare dueDate?: string;
  declare returnedDate?: string;
  /** The fine that the user paid when they returned the book. */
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
  /** A text from the school. */
  declare status?: string;
}
