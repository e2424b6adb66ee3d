import { PdfLink } from '../core/files/download';
import { Id, Model } from '../core/models/model';
import { Amount, amountIn } from '../core/texts/amounts';

/** One collection in the list of what is due or paid. */
export class FeeListEntry extends Model {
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
    super(record, { feesDetails: FeeListEntry });
  }
}

/** How the school takes money online. */
export interface OnlinePaymentDetails {
  paymentEnabled?: boolean;
  partialPaymentEnabled?: boolean;
  /** Its query has begun already. */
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

/** One collection with all that it is made of. */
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
    this.feeDetails = new FeesDetail(this.feeDetails);
  }
}

/** One open collection among those that can be paid together. */
export class PayAllFeeItem extends Model {
  declare name: string;
  declare title: string;
  declare dueDate?: string;
  declare amountToPay: Amount;
  declare financeType: string;
  declare financeId: Id;
  declare payeeType: string;
  declare categoryId: Id;
  /** The most that may be paid; NaN where the server's amount can't be read. */
  readonly dueAmount: number;
  /** What stands in the field, and what it is worth. */
  readonly typed: string;
  readonly amountPaying: number;
  readonly selected = false as boolean;

  constructor(record: object, precision = 0) {
    super(record);
    this.amountToPay ||= '0';
    const due = amountIn(this.amountToPay);
    this.typed = Number.isNaN(due) ? '' : due.toFixed(precision);
    this.amountPaying = this.dueAmount = Number(this.typed || NaN);
  }
}

export class PayAllReceipt extends Model {
  declare receiptNumber: string;
  declare date: string;
  declare paymentMode: string;
  declare amount: Amount;
  declare link?: PdfLink;
}

interface BatchDetails {
  currentBatchId?: Id;
  currentBatch?: string;
  studentBatches?: { id: Id; full_name: string }[] | null;
}

/** What a student owes for one class, and what he has paid. */
export class PayAllFees extends Model {
  declare id: Id;
  declare currencyType?: string;
  declare precision?: number;
  declare batchDetails?: BatchDetails | null;
  declare onlinePaymentDetails?: OnlinePaymentDetails | null;
  declare feeDetailsExceptSelectedBatch?: {
    feesDetails?: { due_date?: string; amount_to_pay?: Amount | null }[] | null;
  } | null;
  readonly items: PayAllFeeItem[];
  /** The newest first. */
  readonly receipts: PayAllReceipt[];

  constructor(record: { fees_details?: object[] | null; payment_receipts?: object | null }) {
    const { fees_details, payment_receipts, ...rest } = record;
    super(rest);
    this.items = (fees_details ?? []).map((fee) => new PayAllFeeItem(fee, this.precision));
    this.receipts = Object.values(payment_receipts ?? {})
      .map((receipt: object) => new PayAllReceipt(receipt))
      .reverse();
  }
}
