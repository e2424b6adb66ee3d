import { Id } from '../../core/models/model';
import { Query } from '../admin-reports.provider';
import { FeeAccount } from '../models';
import { DateRange, dayFirst } from '../ranges';

/** The id of the option for all fee accounts. */
export const ALL_ACCOUNTS = 'null';

export const accountQuery = (id: Id): Query => (id === ALL_ACCOUNTS ? {} : { fee_account_id: id });

/** The state that the income card passes to its report. */
export interface IncomeReportState {
  selectedAccount: FeeAccount;
  /** The query of the card. */
  filters: Query;
  /** The days of this query. Undefined while they are unknown. */
  dateRange?: DateRange;
  /** All options. The first one is for all accounts. */
  feeAccounts: FeeAccount[];
}

export interface IncomeFilter {
  /** The parameters for the server: `date_range`, or the first and the last day. */
  days: Query;
  /** The same days for the screen. */
  range?: DateRange;
  accountId: Id;
}

export const daysQuery = ({ start_date, end_date }: DateRange): Query => ({
  start_date: dayFirst(start_date),
  end_date: dayFirst(end_date),
});

export function filterOf({ filters, dateRange, selectedAccount }: IncomeReportState): IncomeFilter {
  const { fee_account_id: _, ...days } = filters;
  return { days, range: dateRange, accountId: selectedAccount.id };
}
