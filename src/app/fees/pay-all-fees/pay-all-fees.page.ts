import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { cashOutline, close } from 'ionicons/icons';
import { concatMap, filter, first, from, map, of, switchMap, tap } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { pdfRequest } from '../../core/files/download';
import { Downloader } from '../../core/files/downloader';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { assertData, Refusal } from '../../core/http/reply';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { SendButton } from '../../core/loading/send-button';
import { Id, sameId } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { BlockedContent } from '../../core/ui/blocked-content';
import { ChoiceField } from '../../core/ui/choice-field';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { ChosenChild } from '../../core/user/chosen-child';
import { SessionGuard } from '../../core/user/session-guard';
import { amountIn } from '../../core/texts/amounts';
import { AwaitedPayments } from '../awaited-payments';
import { FeeDetailsReply, FeesService } from '../fees.service';
import { HandOver } from '../hand-over';
import { PayAllFeeItem, PayAllFees, PayAllReceipt } from '../models';
import {
  FINANCE_TYPES,
  isOutOfOrder,
  isPayable,
  payAllAddress,
  paymentData,
  selectedFees,
  sumOf,
} from '../pay-all';
import { ReceiptRow } from '../receipt-row';

/** Several fees of one class, paid at once. */
@Component({
  selector: 'page-pay-all-fees',
  imports: [
    BlockedContent,
    ChoiceField,
    EmptyState,
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    IonToolbar,
    JoinedPipe,
    LoadEnd,
    MoreRows,
    PageHeader,
    ReceiptRow,
    SendButton,
    TranslatorPipe,
  ],
  templateUrl: './pay-all-fees.page.html',
  styleUrls: ['../fees.css', './pay-all-fees.page.css'],
})
export class PayAllFeesPage {
  private readonly service = inject(FeesService);
  private readonly common = inject(CommonService);
  private readonly downloader = inject(Downloader);
  private readonly session = inject(SessionGuard).open();

  readonly payments = inject(AwaitedPayments);
  readonly child = inject(ChosenChild);
  readonly icons = { cashOutline, close };
  readonly isPayable = isPayable;
  readonly selectedBatch = signal<Id | undefined>(undefined);
  private paymentOrder = '';
  /** A new one drops the list with all that was chosen in it. */
  private readonly round = signal({});
  readonly all = load({
    params: () => this.session && this.round(),
    stream: () => (this.selectedBatch() === undefined ? this.findDues() : this.request()),
  });
  /** Stays while another batch is loaded. */
  readonly batches = linkedSignal<
    PayAllFees['batchDetails'] | undefined,
    PayAllFees['batchDetails'] | undefined
  >({
    source: () => this.all.value()?.details.batchDetails,
    computation: (batches, former) => batches ?? former?.value,
  });
  readonly choices = computed(() =>
    this.batches()?.studentBatches?.map(({ id, full_name: name }) => ({ id, name })),
  );
  readonly fees = linkedSignal(() => this.all.value()?.details.items ?? []);
  readonly groups = computed(() =>
    FINANCE_TYPES.map((type) => {
      const fees = this.fees().filter(({ financeType }) => financeType === type);
      return {
        type,
        label: `fees.${type.replace('Fee', '_fees').toLowerCase()}`,
        fees,
        selected: fees.every(({ selected }) => selected),
      };
    }).filter(({ fees }) => fees.length),
  );
  readonly totalSelectedAmount = computed(() =>
    Number(sumOf(selectedFees(this.fees())).toFixed(this.all.value()?.details.precision)),
  );
  readonly isPayButtonDisabled = computed(() => {
    const elsewhere = this.all.value()?.details.feeDetailsExceptSelectedBatch?.feesDetails ?? [];
    return (
      this.paymentOrder === 'due_date' &&
      isOutOfOrder(
        this.fees(),
        elsewhere
          .filter(({ amount_to_pay: due }) => due == null || !(amountIn(due) <= 0))
          .map(({ due_date }) => due_date),
      )
    );
  });
  /** The user may close the banner; his next choice brings it back. */
  readonly showDueDateError = linkedSignal(() => this.fees() && this.isPayButtonDisabled());
  readonly showReceipts = linkedSignal<PayAllFees | undefined, boolean>({
    source: () => this.all.value()?.details,
    computation: (details, former) => details?.items.length === 0 || !!former?.value,
  });
  readonly handOver = new HandOver(() => this.round.set({}));

  onBatchChange(batch: Id): void {
    this.selectedBatch.set(batch);
    this.round.set({});
  }

  onCategorySelected(selected: boolean, type: string): void {
    this.change(({ financeType }) => financeType === type, { selected });
  }

  onCollectionSelected(selected: boolean, fee: PayAllFeeItem): void {
    this.change((one) => one === fee, { selected });
  }

  onPaymentAmountChange(typed: string, fee: PayAllFeeItem): void {
    this.change((one) => one === fee, { typed, amountPaying: amountIn(typed) });
  }

  payFees(): void {
    const { id, onlinePaymentDetails: payment } = this.all.value()!.details;
    const fees = selectedFees(this.fees());
    const obstacle = !this.fees().every(isPayable)
      ? 'fees.error_exceeds_the_limit'
      : !payment?.paymentEnabled
        ? 'alert.not_available'
        : !fees.length && 'fees.error_no_fee_selected';
    if (obstacle) return void this.common.presentToast(obstacle, 2000);

    const data = paymentData(id, this.selectedBatch()!, fees, new Date());
    const token = this.service.loadbrowserUrl(data).pipe(
      map((reply) => {
        if (!reply.payment_token) throw new Refusal(reply);
        return reply.payment_token;
      }),
    );
    const { paymentUrl } = payment!;
    this.handOver.start(token, (token) =>
      paymentUrl ? payAllAddress(paymentUrl, token, data) : null,
    );
  }

  openPDF({ link, receiptNumber }: PayAllReceipt): void {
    void this.downloader.downloadWithNotice(
      pdfRequest(receiptNumber, link!),
      'Downloading receipt',
    );
  }

  private request(batch = this.selectedBatch()) {
    return this.service.loadPayAllFeesDetails(batch).pipe(
      map(assertData('fees', 'blocked')),
      map(({ payment_order, blocked, fees }: FeeDetailsReply) => {
        this.paymentOrder = payment_order || this.paymentOrder;
        const details = new PayAllFees(fees ?? {});
        const currency = this.service.currency(details.currencyType);
        return { batch: batch ?? details.batchDetails?.currentBatchId, blocked, details, currency };
      }),
    );
  }

  /** The class that the server chooses or, where only others have fees, the first of those. */
  private findDues() {
    return this.request().pipe(
      switchMap((chosen) => {
        const { items, batchDetails, feeDetailsExceptSelectedBatch: others } = chosen.details;
        if (items.length || !others?.feesDetails?.length) return of(chosen);
        return from(batchDetails?.studentBatches ?? []).pipe(
          filter(({ id }) => !sameId(id, chosen.batch)),
          concatMap(({ id }) => this.request(id)),
          first(({ details }) => details.items.length > 0, chosen),
        );
      }),
      tap(({ batch }) => this.selectedBatch.set(batch)),
    );
  }

  private change(isMeant: (fee: PayAllFeeItem) => boolean, to: Partial<PayAllFeeItem>): void {
    this.fees.update((fees) => fees.map((fee) => (isMeant(fee) ? { ...fee, ...to } : fee)));
  }
}

const PayAllFeesPageModule: Routes = [{ path: '', component: PayAllFeesPage }];

export default PayAllFeesPageModule;
