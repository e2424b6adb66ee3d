/*
 * Turns the server's fee records into typed objects that the fee pages read. Records go to the
 * Model constructor, which fills the declared fields, and some classes name the class to build for
 * the entries of a nested list. Fees and PayAllFees build nested objects themselves after that
 * call, because they need fields that it has filled. A PayAllFeeItem also carries what the user
 * chose and typed, next to the limit for the amount.
 */
import { PdfLink } from '../core/files/download';
import { Id, Model } from '../core/models/model';
import { Amount, amountIn } from '../core/texts/amounts';

/** A fee in the list of due fees or of paid fees. */
export class FeeListEntry extends Model {
  /**
   * With "declare", TypeScript creates no property here. A plain field would be set to undefined
   * after the Model constructor has filled it.
   */
  declare name: string;
  declare collectionId: Id;
  declare type?: string | null;
  declare dueDate?: string;
  declare amountToPay?: Amount;
  declare transactionDate?: string;
  declare paidAmount?: Amount;
  declare targetUrl?: string;
  declare sessionId?: string;
}

export class FeeList extends Model {
  declare feesDetails?: FeeListEntry[] | null;
  declare totalFeeDue?: Amount;
  declare allPaymentEnabled?: boolean;
  declare currencyType?: string;

  constructor(record?: object) {
    // Tells Model to build a FeeListEntry from each entry of feesDetails.
    super(record, { feesDetails: FeeListEntry });
  }
}

/** How users can pay the school online. */
export interface OnlinePaymentDetails {
  paymentEnabled?: boolean;
  /**
   * Without this flag, paymentError doesn't check the amount at all, so even 0 gives no error.
   */
  partialPaymentEnabled?: boolean;
  /** The address already contains a "?", so the app adds parameters with "&". */
  paymentUrl?: string | null;
}

class FeeLine extends Model {
  declare name: string;
  declare amountWithPrecision: string;
}

class FeeFine extends Model {
  declare fineName: string;
  declare fineAmountWithPrecision: string;
}

class FeeDiscountGroup extends Model {
  declare name?: string | null;
  declare data?: FeeLine[] | null;

  constructor(record?: object) {
    super(record, { data: FeeLine });
  }
}

class PaymentReceipt extends Model {
  declare receiptNo: string;
  declare transactionDate: string;
  declare paymentModeText: string;
  declare amountWithPrecision: string;
  declare link?: PdfLink;
}

/** A fee with all its details. */
export class FeesDetail extends Model {
  declare name: string;
  declare paid?: boolean;
  declare dueAmount?: Amount;
  declare dueDate?: string;
  declare totalAmountToPay?: Amount;
  declare totalAmountPaid?: Amount;
  declare batchCourseName?: string;
  declare batchName?: string;
  declare taxEnabled?: boolean;
  /**
   * Each total can be missing, and so can the whole summary.
   */
  declare summary?: Partial<
    Record<'totalFees' | 'totalDiscount' | 'totalFine' | 'totalTax', Amount>
  > | null;
  declare summaryLink?: PdfLink;
  declare particulars?: FeeLine[] | null;
  declare discounts?: FeeDiscountGroup[] | null;
  declare fine?: FeeFine[] | null;
  declare taxes?: FeeLine[] | null;
  declare paymentReceipts?: PaymentReceipt[] | null;

  constructor(record?: object) {
    super(record, {
      particulars: FeeLine,
      discounts: FeeDiscountGroup,
      fine: FeeFine,
      taxes: FeeLine,
      paymentReceipts: PaymentReceipt,
    });
  }
}

export class Fees extends Model {
  declare fullName?: string;
  declare admissionNo?: string;
  declare currencyType?: string;
  declare onlinePaymentDetails?: OnlinePaymentDetails | null;
  declare feeDetails: FeesDetail;

  constructor(record?: object) {
    super(record);
    // Wraps the details even if the record has none, so feeDetails is an object that callers can
    // read without a check.
    this.feeDetails = new FeesDetail(this.feeDetails);
  }
}

/** An unpaid fee that the user can pay together with others. */
export class PayAllFeeItem extends Model {
  declare name: string;
  declare title: string;
  declare dueDate?: string;
  declare amountToPay: Amount;
  declare financeType: string;
  declare financeId: Id;
  declare payeeType: string;
  declare categoryId: Id;
  /** The highest amount that the user may pay. NaN if the server's amount can't be read. */
  readonly dueAmount: number;
  /** The text in the amount field. */
  readonly amountText: string;
  /** The value of `amountText`. */
  readonly amountPaying: number;
  /**
   * The cast widens the type to boolean. Otherwise it would be the literal false, and a copy with
   * "selected: true" would not fit the type.
   */
  readonly selected = false as boolean;

  constructor(record: object, precision = 0) {
    super(record);
    // A missing or empty amount counts as nothing due. It must not become NaN, which stands for an
    // amount that can't be read.
    this.amountToPay ||= '0';
    const due = amountIn(this.amountToPay);
    // "1,820.50" with 2 decimals becomes "1820.50", and 99.5 with the default of 0 decimals
    // becomes "100".
    this.amountText = Number.isNaN(due) ? '' : due.toFixed(precision);
    // Both numbers come from the rounded text, so the amount filled in at first can't exceed the
    // limit. For "1234.567" with 2 decimals both are 1234.57; with an unrounded limit, isPayable
    // would reject that amount. An empty text gives NaN instead of 0.
    this.amountPaying = this.dueAmount = Number(this.amountText || NaN);
  }
}

export class PayAllReceipt extends Model {
  declare receiptNumber: string;
  declare date: string;
  declare paymentMode: string;
  declare amount: Amount;
  declare link?: PdfLink;
}

/**
 * The entries of studentBatches keep the server's key "full_name", unlike the fields around them.
 */
interface BatchDetails {
  currentBatchId?: Id;
  currentBatch?: string;
  studentBatches?: { id: Id; full_name: string }[] | null;
}

/** The fees that a student has to pay for one class, and their payments. */
export class PayAllFees extends Model {
  declare id: Id;
  declare currencyType?: string;
  declare precision?: number;
  declare batchDetails?: BatchDetails | null;
  declare onlinePaymentDetails?: OnlinePaymentDetails | null;
  /**
   * The unpaid fees of the student's other classes. The page uses them to look for a class with
   * dues and to check the order of due dates.
   */
  declare feeDetailsExceptSelectedBatch?: {
    feesDetails?: { due_date?: string; amount_to_pay?: Amount | null }[] | null;
  } | null;
  readonly items: PayAllFeeItem[];
  /** The newest receipt comes first. */
  readonly receipts: PayAllReceipt[];

  constructor(record: { fees_details?: object[] | null; payment_receipts?: object | null }) {
    // Takes out the two lists that this constructor converts itself, so Model only gets the
    // remaining fields.
    const { fees_details, payment_receipts, ...rest } = record;
    super(rest);
    // Must come after super(), which fills the precision used to round each amount.
    this.items = (fees_details ?? []).map((fee) => new PayAllFeeItem(fee, this.precision));
    // Object.values reads a list as well as an object with keys such as 1 and 2, and returns
    // numeric keys in ascending order. Reversing that puts the last receipt first.
    this.receipts = Object.values(payment_receipts ?? {})
      .map((receipt: object) => new PayAllReceipt(receipt))
      .reverse();
  }
}
