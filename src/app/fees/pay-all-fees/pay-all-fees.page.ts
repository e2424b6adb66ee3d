/*
 * Shows the dues of one class, lets the user select fees and change amounts, and starts one
 * payment for all of them. A new loadKey starts a load, and its reply feeds the record, from which
 * the other signals derive. The user's choices live only in the fees signal, which starts afresh
 * with each record; every edit goes through change(), which replaces the edited fees with copies.
 * Without a selected class, findDues() looks for one that has something to pay. payFees() checks
 * the selection, registers the payment for a token and hands the address of the payment page to
 * Checkout.
 */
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
import { Checkout } from '../checkout';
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

/** Lets the user pay several fees of one class together. */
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
  /**
   * Undefined until findDues() has settled on a class. After that, a reload requests this class
   * directly.
   */
  readonly selectedBatch = signal<Id | undefined>(undefined);
  /**
   * Not a signal, so a change alone updates nothing. request() sets it before it emits the details
   * that signals depend on.
   */
  private paymentOrder = '';
  /** Set a new object to drop the list and its selection, and to load the list again. */
  private readonly loadKey = signal({});
  readonly record = load({
    ...this.payments.loadRules,
    // Doesn't read selectedBatch, so findDues() can set the class at the end of a load without
    // changing these params.
    params: () => this.session && this.loadKey(),
    stream: () => (this.selectedBatch() === undefined ? this.findDues() : this.request()),
  });
  /** Stays visible while the fees of another class are loading. */
  readonly batches = linkedSignal<
    PayAllFees['batchDetails'] | undefined,
    PayAllFees['batchDetails'] | undefined
  >({
    source: () => this.record.value()?.details.batchDetails,
    computation: (batches, previous) => batches ?? previous?.value,
  });
  readonly choices = computed(() =>
    this.batches()?.studentBatches?.map(({ id, full_name: name }) => ({ id, name })),
  );
  /**
   * Starts again from the loaded items whenever the record changes, which drops the selection and
   * the typed amounts.
   */
  readonly fees = linkedSignal(() => this.record.value()?.details.items ?? []);
  /**
   * Groups follow the order of FINANCE_TYPES, and a fee of another type appears in none of them.
   * The label for "FinanceFee" is "fees.finance_fees". Empty groups are removed; every() would
   * call them selected.
   */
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
  /**
   * Rounding removes the errors of adding decimals: 10.1 + 20.2 gives 30.299999999999997, which
   * becomes 30.3 with 2 decimals.
   */
  readonly totalSelectedAmount = computed(() =>
    Number(sumOf(selectedFees(this.fees())).toFixed(this.record.value()?.details.precision)),
  );
  readonly isPayButtonDisabled = computed(() => {
    // Reads the record before the check of paymentOrder. This makes the result depend on the
    // record, so it is worked out again when a reply brings another payment order.
    const otherFees = this.record.value()?.details.feeDetailsExceptSelectedBatch?.feesDetails ?? [];
    return (
      this.paymentOrder === 'due_date' &&
      isOutOfOrder(
        this.fees(),
        otherFees
          .filter(({ amount_to_pay: due }) => due == null || !(amountIn(due) <= 0))
          .map(({ due_date }) => due_date),
      )
    );
  });
  /** The user can close the banner. It appears again when they change the selection. */
  readonly showDueDateError = linkedSignal(() => this.fees() && this.isPayButtonDisabled());
  readonly showReceipts = linkedSignal<PayAllFees | undefined, boolean>({
    source: () => this.record.value()?.details,
    // Opens the receipts if the class has nothing to pay. Otherwise they keep their state, also
    // while details is undefined during a load, so a list that is open stays open for the next
    // class.
    computation: (details, previous) => details?.items.length === 0 || !!previous?.value,
  });
  readonly checkout = new Checkout(() => this.loadKey.set({}));

  onBatchChange(batch: Id): void {
    this.selectedBatch.set(batch);
    // This starts the load, as a change of selectedBatch alone doesn't alter the params.
    this.loadKey.set({});
  }

  onCategorySelected(selected: boolean, type: string): void {
    this.change(({ financeType }) => financeType === type, { selected });
  }

  onCollectionSelected(selected: boolean, fee: PayAllFeeItem): void {
    // Compares by identity, so the caller must pass the current object from fees(). After an edit,
    // the earlier object of that fee matches nothing.
    this.change((item) => item === fee, { selected });
  }

  onPaymentAmountChange(amountText: string, fee: PayAllFeeItem): void {
    // Text and number change together. The text stays as typed, while amountPaying can become NaN,
    // which isPayable rejects for a selected fee that is due.
    this.change((item) => item === fee, { amountText, amountPaying: amountIn(amountText) });
  }

  /**
   * Needs a loaded record. The first error wins: a wrong amount, then payment that is not
   * available, then an empty selection.
   */
  payFees(): void {
    const { id, onlinePaymentDetails: payment } = this.record.value()!.details;
    const fees = selectedFees(this.fees());
    // Checks all fees, not the result of selectedFees(), which silently leaves out a selected fee
    // with a wrong amount. The user would otherwise pay for the rest without noticing.
    const error = !this.fees().every(isPayable)
      ? 'fees.error_exceeds_the_limit'
      : !payment?.paymentEnabled
        ? 'alert.not_available'
        : !fees.length && 'fees.error_no_fee_selected';
    if (error) return void this.common.presentToast(error, 2000);

    // The same data goes to the server and into the address, so the amounts and the date in both
    // agree.
    const data = paymentData(id, this.selectedBatch()!, fees, new Date());
    const token = this.service.loadbrowserUrl(data).pipe(
      map((reply) => {
        // A reply without a token becomes an error, so no address is built from it.
        if (!reply.payment_token) throw new Refusal(reply);
        return reply.payment_token;
      }),
    );
    const { paymentUrl } = payment!;
    this.checkout.start(token, (token) =>
      paymentUrl ? payAllAddress(paymentUrl, token, data) : null,
    );
  }

  /**
   * Call this only for a receipt that has a link.
   */
  openPDF({ link, receiptNumber }: PayAllReceipt): void {
    void this.downloader.downloadWithNotice(
      pdfRequest(receiptNumber, link!),
      'Downloading receipt',
    );
  }

  /**
   * Without a batch the server chooses the class, and the result then takes its batch from
   * currentBatchId.
   */
  private request(batch = this.selectedBatch()) {
    return this.service.loadPayAllFeesDetails(batch).pipe(
      map(assertData('fees', 'blocked')),
      map(({ payment_order, blocked, fees }: FeeDetailsReply) => {
        // A reply without a payment order keeps the one from an earlier reply.
        this.paymentOrder = payment_order || this.paymentOrder;
        const details = new PayAllFees(fees ?? {});
        const currency = this.service.currency(details.currencyType);
        return { batch: batch ?? details.batchDetails?.currentBatchId, blocked, details, currency };
      }),
    );
  }

  /** Loads the class that the server chooses. If only other classes have unpaid fees, loads the first of them. */
  private findDues() {
    return this.request().pipe(
      switchMap((chosen) => {
        const { items, batchDetails, feeDetailsExceptSelectedBatch: others } = chosen.details;
        // Keeps the server's class if it has fees, or if no other class has any.
        if (items.length || !others?.feesDetails?.length) return of(chosen);
        // Requests the other classes one after another and stops at the first with items. If none
        // has any, the result is the class that the server chose.
        return from(batchDetails?.studentBatches ?? []).pipe(
          filter(({ id }) => !sameId(id, chosen.batch)),
          concatMap(({ id }) => this.request(id)),
          first(({ details }) => details.items.length > 0, chosen),
        );
      }),
      tap(({ batch }) => this.selectedBatch.set(batch)),
    );
  }

  /**
   * Always creates a new array, even if no fee matches, so signals that read fees() run again.
   * Fees that don't match keep their identity.
   */
  private change(
    shouldChange: (fee: PayAllFeeItem) => boolean,
    changes: Partial<PayAllFeeItem>,
  ): void {
    this.fees.update((fees) =>
      fees.map((fee) => (shouldChange(fee) ? { ...fee, ...changes } : fee)),
    );
  }
}

const PayAllFeesPageModule: Routes = [{ path: '', component: PayAllFeesPage }];

/**
 * The router can load a default export lazily without naming it.
 */
export default PayAllFeesPageModule;
