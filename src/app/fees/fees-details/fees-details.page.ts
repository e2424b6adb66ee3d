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
import { HandOver } from '../hand-over';
import { FeeListEntry, Fees } from '../models';
import { ReceiptRow } from '../receipt-row';
import { obstacleTo, withAmount } from '../single-payment';
import { isSome, sectionsOf, totalsOf } from './bill';

/** One fee with all that it is made of, and the way to pay it. */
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
  readonly isSome = isSome;
  readonly sectionsOf = sectionsOf;
  readonly totalsOf = totalsOf;
  readonly mayPay = this.state.action === 'pay';

  /** What a reply leaves out stays as the one before said. */
  private order = { payment_order: '', earlier_due_date_present: false };
  /** A new one drops the record. */
  private readonly round = signal({});
  readonly loaded = load({
    params: () => this.session && this.round(),
    stream: () => this.request(),
  });
  /** As loaded, or as it was found when the user wanted to pay. */
  readonly record = linkedSignal(() => this.loaded.value());
  readonly amountToPay = linkedSignal(() => wholeAmount(this.loaded.value()?.fees));
  private readonly amountField = viewChild<ElementRef<HTMLInputElement>>('amount');
  readonly isBarred = computed(() => {
    const record = this.record();
    return record?.payment_order === 'due_date' && record.earlier_due_date_present;
  });
  readonly handOver = new HandOver(() => this.round.set({}));

  constructor() {
    // The fee above it stays in view.
    effect(() => this.amountField()?.nativeElement.focus({ preventScroll: true }));
  }

  launch(): void {
    // Who looks at another app meanwhile finds the whole amount in the field again.
    const amount = amountIn(this.amountToPay());
    this.handOver.start(this.request(), (record) => {
      this.record.set(record);
      // The page says why.
      if (record.blocked || this.isBarred()) return undefined;
      const obstacle = obstacleTo(record.fees, amount);
      if (obstacle) {
        alert(this.texts.get(obstacle));
        if (obstacle === 'errors.payment_amount_limit')
          this.amountToPay.set(wholeAmount(record.fees));
        return undefined;
      }
      const { partialPaymentEnabled, paymentUrl = null } = record.fees.onlinePaymentDetails!;
      return partialPaymentEnabled && paymentUrl ? withAmount(paymentUrl, amount) : paymentUrl;
    });
  }

  /** How long there is to pay; with one whole day left, nothing is said. */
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
        this.order = {
          payment_order: reply.payment_order || this.order.payment_order,
          earlier_due_date_present:
            reply.earlier_due_date_present ?? this.order.earlier_due_date_present,
        };
        const fees = new Fees(reply.fees ?? {});
        const currency = this.service.currency(fees.currencyType);
        return { ...this.order, blocked: reply.blocked, fees, currency };
      }),
    );
  }
}

/** What the amount field begins with: nothing where the server's amount can't be read. */
function wholeAmount(fees?: Fees): string {
  const due = fees?.feeDetails.dueAmount;
  return Number.isNaN(amountIn(due)) ? '' : String(due ?? '');
}

const FeesDetailsPageModule: Routes = [{ path: '', component: FeesDetailsPage }];

export default FeesDetailsPageModule;
