import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { SchoolService } from '../core/school/school.service';
import { AppSettings } from '../core/settings/app-settings';
import { PaymentData } from './pay-all';

interface FeesReply extends Reply {
  /** "due_date" if the user must pay the fees in the order of their due dates. */
  payment_order?: string | null;
  fees?: object | null;
}

export interface FeeDetailsReply extends FeesReply {
  earlier_due_date_present?: boolean;
  blocked?: boolean;
}

export interface TransactionDetails {
  status?: boolean;
  transaction_details?: Partial<
    Record<
      | 'transaction_status'
      | 'student_name'
      | 'student_id'
      | 'fee_name'
      | 'collection_type'
      | 'transaction_id'
      | 'amount'
      | 'reason',
      string
    >
  >;
}

/** Loads the fees and payments of a student. The access token tells the server which student it is. */
@Service()
export class FeesService {
  private readonly http = inject(HttpClient);
  private readonly school = inject(SchoolService);
  private readonly base = AppSettings.APP_API_URL;
  private readonly url = `${this.base}api/finances`;

  loadFeeDueList(): Observable<FeesReply> {
    return this.http.get<FeesReply>(`${this.url}/fee_dues`);
  }

  loadFeePaidList(): Observable<FeesReply> {
    return this.http.get<FeesReply>(`${this.url}/paid_fees`);
  }

  loadFeeDetails(collectionId?: Id | null, type?: string | null): Observable<FeeDetailsReply> {
    const url = `${this.url}/${encodeURIComponent(collectionId ?? '0')}/fee_details/`;
    return this.http.get<FeeDetailsReply>(url, { params: { type: type ?? 'general' } });
  }

  loadTransactionDetails(admission_no = '', fee_id: Id = '0'): Observable<TransactionDetails> {
    return this.findTransaction({ admission_no, fee_id });
  }

  loadbatchTransaction(admission_no = ''): Observable<TransactionDetails> {
    return this.findTransaction({ admission_no });
  }

  /** Without `batch_id`, the server chooses the current class. */
  loadPayAllFeesDetails(batch_id: Id = -1): Observable<FeeDetailsReply> {
    const params = batch_id === -1 ? undefined : { batch_id };
    return this.http.get<FeeDetailsReply>(`${this.url}/pay_all_fees`, { params });
  }

  /** Registers a payment. The payment page finds it by the token in the reply. */
  loadbrowserUrl(data: PaymentData): Observable<Reply & { payment_token?: string }> {
    // The base address already ends with a slash, but this address needs both.
    return this.http.post<Reply>(`${this.base}/api/finance_transactions/get_payment_data`, data);
  }

  /** Stores the currency sign of a reply for the whole app. If the reply has none, returns the stored sign. */
  currency(sign?: string | null): string {
    if (sign) this.school.setSchool('currency', sign);
    return sign || this.school.getSchool('currency') || '';
  }

  private findTransaction(params: Record<string, Id>): Observable<TransactionDetails> {
    return this.http.get<TransactionDetails>(
      `${this.base}api/finance_transactions/get_transaction_details`,
      { params: { ...params, type: 'finance_type' } },
    );
  }
}
