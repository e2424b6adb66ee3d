/*
 * Shows how an online payment ended and leads back to the fees. The state from the previous page
 * is read once, when the page is created, and its status decides the icon, the rows and the way
 * back. A status other than "success" and "failure" is possible: it gets the icon of a failure,
 * but only the status row, and the button leaves the page as after a success.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { checkmarkCircle, closeCircle } from 'ionicons/icons';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { pageState } from '../../core/ui/page-state';
import { ValueRow, ValueRows } from '../../core/ui/value-rows';
import { SessionGuard } from '../../core/user/session-guard';

interface Transaction {
  /**
   * The comparisons with "success" and "failure" are exact, including lower case.
   */
  transactionStatus: string;
  studentName?: string;
  feeName?: string;
  feeAmount?: string;
  transactionId?: string;
  /**
   * Shown only after a failure.
   */
  reason?: string;
}

/** The result of an online payment. The previous page passes it on. */
@Component({
  selector: 'page-transaction-details',
  imports: [
    IonButton,
    IonCard,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    TranslatorPipe,
    ValueRows,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>{{ 'transaction_details.transaction_details' | translator }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <ion-card>
        <ion-icon
          [icon]="isSuccess ? checkmarkCircle : closeCircle"
          [color]="isSuccess ? 'success' : 'danger'"
          aria-hidden="true"
        />
        <value-rows [rows]="rows()" />
      </ion-card>
      <ion-button (click)="gotofees()">
        {{ 'transaction_details.back_to_fees' | translator }}
      </ion-button>
    </ion-content>
  `,
  styles: `
    ion-card {
      --after-label: ':';
      padding: var(--space-m);
    }
    ion-icon {
      display: block;
      margin: 0 auto var(--space-s);
      font-size: 56px;
    }
    ion-button {
      display: block;
      width: fit-content;
      margin: var(--space-m) auto;
    }
  `,
})
export class TransactionDetailsPage {
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);
  private readonly transaction = pageState<Transaction>('transactionStatus');

  readonly checkmarkCircle = checkmarkCircle;
  readonly closeCircle = closeCircle;
  /**
   * Fields initialise in order, so transaction must stay above this line.
   */
  readonly isSuccess = this.transaction.transactionStatus === 'success';
  readonly isFailure = this.transaction.transactionStatus === 'failure';

  constructor() {
    // inject() works only while the page is being created, so this can't move into a later
    // handler.
    inject(SessionGuard).open();
  }

  /**
   * The template calls this whenever Angular checks the page, so it must stay free of side
   * effects. It starts with the status and adds the rows that fit the result.
   */
  rows(): ValueRow[] {
    const { transactionStatus, studentName, feeName, feeAmount, transactionId, reason } =
      this.transaction;
    // Only the key is put in lower case: "Success" gives "transaction_details.success". The status
    // itself is also passed to texts.get() unchanged.
    const status = `transaction_details.${transactionStatus}`.toLowerCase();
    // Builds a pair of label key and value. The value stays undefined if the previous page didn't
    // pass it.
    const row = (name: string, value?: string): ValueRow => [`transaction_details.${name}`, value];
    return [
      row('transaction_status', this.texts.get(status, null, transactionStatus).toUpperCase()),
      ...(this.isSuccess
        ? [
            row('student_name', studentName),
            row('fee_name', feeName),
            row('amount', feeAmount),
            row('transaction_id', transactionId),
          ]
        : []),
      ...(this.isFailure
        ? [
            row(
              'reason',
              // The app can translate this reason, because all servers send the same text for it.
              reason === 'Bank failed to authenticate the customer'
                ? this.texts.get('transaction_details.reason_text')
                : reason,
            ),
          ]
        : []),
    ];
  }

  gotofees(): void {
    // After a failure, goes back one page, to where the user came from. Otherwise the fees become
    // the new root and replace the address of this page, so going back doesn't return to a
    // finished payment.
    if (this.isFailure) void this.navigation.pop();
    else void this.navigation.navigateRoot('/fees', { replaceUrl: true });
  }
}

const TransactionDetailsPageModule: Routes = [{ path: '', component: TransactionDetailsPage }];

/**
 * As a default export, the routes can be loaded lazily by the router.
 */
export default TransactionDetailsPageModule;
