import { Id } from '../../core/models/model';
import { Query } from '../admin-reports.provider';
import { FeeAccount } from '../models';
import { DateRange, dayFirst } from '../ranges';

/** The id of the entry that stands for all fee accounts. */
export const ALL_ACCOUNTS = 'null';

export const accountQuery = (id: Id): Query => (id === ALL_ACCOUNTS ? {} : { fee_account_id: id });

/** What the income card hands on to its report. */
export interface IncomeReportState {
  selectedAccount: FeeAccount;
  /** The card's own query. */
  filters: Query;
  /** The days that it stands for, once they are known. */
  dateRange?: DateRange;
  /** All that can be chosen, the one for all accounts first. */
  feeAccounts: FeeAccount[];
}

export interface IncomeFilter {
  /** As the server is asked for them: `date_range`, or the first and the last one. */
  days: Query;
  /** As they are shown. */
  range?: DateRange;
  accountId: Id;
}

export const inDays = ({ start_date, end_date }: DateRange): Query => ({
  start_date: dayFirst(start_date),
  end_date: dayFirst(end_date),
});

export function filterOf({ filters, dateRange, selectedAccount }: IncomeReportState): IncomeFilter {
  const { fee_account_id: _, ...days } = filters;
  return { days, range: dateRange, accountId: selectedAccount.id };
}
