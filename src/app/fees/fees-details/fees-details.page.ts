import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { checkmarkCircle, closeCircle, downloadOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { dayjs } from '../../core/dates/dates';
import { dueText } from '../../core/dates/due-text';
import { PdfLink, pdfRequest } from '../../core/files/download';
import { Downloader } from '../../core/files/downloader';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { assertSuccess } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { SendButton } from '../../core/loading/send-button';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { BlockedContent } from '../../core/ui/blocked-content';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { ValueRows } from '../../core/ui/value-rows';
import { SessionGuard } from '../../core/user/session-guard';
import { amountIn } from '../../core/texts/amounts';
import { AwaitedPayments } from '../awaited-payments';
import { FeesService } from '../fees.service';
import { Checkout } from '../checkout';
import { FeeListEntry, Fees } from '../models';
import { ReceiptRow } from '../receipt-row';
import { paymentError, withAmount } from '../single-payment';
import { isNotZero, sectionsOf, totalsOf } from './bill';

/** A fee with all its details. The user can pay it here. */
@Component({
  selector: 'page-fees-details',
  imports: [
    BlockedContent,
    CustomDateFormatPipe,
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    JoinedPipe,
    LoadEnd,
    PageHeader,
    ReceiptRow,
    SendButton,
    TranslatorPipe,
    ValueRows,
  ],
  templateUrl: './fees-details.page.html',
  styleUrls: ['../fees.css', './fees-details.page.css'],
})
export class FeesDetailsPage {
  private readonly service = inject(FeesService);
  private readonly downloader = inject(Downloader);
  private readonly texts = inject(Texts);
  private readonly session = inject(SessionGuard).open();
  private readonly state = pageState<{ data: FeeListEntry; action?: string }>('data');

  readonly payments = inject(AwaitedPayments);
  readonly icons = { checkmarkCircle, closeCircle, downloadOutline };
  readonly isNotZero = isNotZero;
  readonly sectionsOf = sectionsOf;
  readonly totalsOf = totalsOf;
  readonly mayPay = this.state.action === 'pay';

  /** If a reply lacks one of these fields, the value of the previous reply stays. */
  private orderFields = { payment_order: '', earlier_due_date_present: false };
  /** Set a new object to drop the record and load it again. */
  private readonly loadKey = signal({});
  readonly loaded = load({
    ...this.payments.loadRules,
    params: () => this.session && this.loadKey(),
    stream: () => this.request(),
  });
  /** The loaded record, or a newer one that was loaded when the user tapped "Pay Fees". */
  readonly record = linkedSignal(() => this.loaded.value());
  readonly amountToPay = linkedSignal(() => fullAmount(this.loaded.value()?.fees));
  private readonly amountField = viewChild<ElementRef<HTMLInputElement>>('amount');
  readonly hasEarlierDueFee = computed(() => {
    const record = this.record();
    return record?.payment_order === 'due_date' && record.earlier_due_date_present;
  });
  readonly checkout = new Checkout(() => this.loadKey.set({}));

  constructor() {
    // Without `preventScroll`, the page would scroll away from the details of the fee.
    effect(() => this.amountField()?.nativeElement.focus({ preventScroll: true }));
  }

  launch(): void {
    // Read the amount before the request: a return from another app resets the field to the full amount.
    const amount = amountIn(this.amountToPay());
    this.checkout.start(this.request(), (record) => {
      this.record.set(record);
      // The page shows the reason.
      if (record.blocked || this.hasEarlierDueFee()) return undefined;
      const error = paymentError(record.fees, amount);
      if (error) {
        alert(this.texts.get(error));
        if (error === 'errors.payment_amount_limit') this.amountToPay.set(fullAmount(record.fees));
        return undefined;
      }
      const { partialPaymentEnabled, paymentUrl = null } = record.fees.onlinePaymentDetails!;
      return partialPaymentEnabled && paymentUrl ? withAmount(paymentUrl, amount) : paymentUrl;
    });
  }

  /** The text about the time until the due date. If 24 to 48 hours are left (`diffDays` is 2), there is no text. */
  dueIn(dueDate?: string) {
    const due = dueText(dueDate, dayjs());
    return due?.key === 'fees_details.due_in' && due.diffDays === 2 ? undefined : due;
  }

  titleOf({ key, name }: { key: string; name: string }): string {
    return this.texts.get(key, null, name);
  }

  openPDF(link: PdfLink, name: string): void {
    void this.downloader.downloadWithNotice(pdfRequest(name, link), 'Downloading report');
  }

  private request() {
    const { collectionId, type } = this.state.data;
    return this.service.loadFeeDetails(collectionId, type).pipe(
      map(assertSuccess),
      map((reply) => {
        this.orderFields = {
          payment_order: reply.payment_order || this.orderFields.payment_order,
          earlier_due_date_present:
            reply.earlier_due_date_present ?? this.orderFields.earlier_due_date_present,
        };
        const fees = new Fees(reply.fees ?? {});
        const currency = this.service.currency(fees.currencyType);
        return { ...this.orderFields, blocked: reply.blocked, fees, currency };
      }),
    );
  }
}

/** The first value of the amount field. Empty if the server's amount can't be read. */
function fullAmount(fees?: Fees): string {
  const due = fees?.feeDetails.dueAmount;
  return Number.isNaN(amountIn(due)) ? '' : String(due ?? '');
}

const FeesDetailsPageModule: Routes = [{ path: '', component: FeesDetailsPage }];

export default FeesDetailsPageModule;
