/*
 * Answers the money questions of a school's head: fees collected, the students who paid, the fee
 * accounts, and income against expenses. Fee reports start from `paymentsOf` and the income and
 * expense reports from `bookingsOf`. Both keep only the rows in the range that `rangeIn` reads
 * from the request, and compute totals from those same rows, so a total agrees with its graph or
 * list. The two income and expense routes share `ledgerFor`, and call `refusal` when it returns
 * nothing.
 */
import { listFor, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import { bookingsOf, CATEGORIES, paymentsOf, type Booking } from '../records/bookings.ts';
import { financialYearOf } from '../records/days.ts';
import { feesOf } from '../records/fees.ts';
import type { Student } from '../records/people.ts';
import { graphOf, head, pagination, rangeIn, UNREADABLE } from '../statistics.ts';

const sum = (rows: { amount: number }[]) => rows.reduce((total, { amount }) => total + amount, 0);

/**
 * The position of a name is its account number in a booking, and its id in a reply is 41 more.
 * 'Building fund' has index 2 and id 43, so both languages need the same order.
 */
const ACCOUNTS = {
  en: ['School fees', 'Bus and boarding house', 'Building fund'],
  ar: ['الرسوم المدرسية', 'النقل والسكن', 'صندوق البناء'],
};

/** Financial reports for the head of the school. */
export const feature: Feature = ({ members }) => {
  members.get('/api/analytics/fee_collected', head, (c) => {
    const { school } = c.var;
    const current_financial_year = financialYearOf(school);
    // This comes before the range, because `rangeIn` takes the year as an argument. A school
    // without a year is a 500, a range that cannot be read is a 422.
    if (!current_financial_year)
      return c.json({ error: 'FeeStatisticsQuery::NoFinancialYear' }, 500);
    const range = rangeIn(c, current_financial_year);
    if (!range) return c.json(UNREADABLE, 422);
    const payments = paymentsOf(school).filter(({ date }) => range.isIn(date));
    // The total is sent as plain text here, so 1250.5 becomes "1250.5", while the statistics
    // report below sends "1250.50".
    return c.json({
      success: true,
      data: {
        graph_data: graphOf(
          payments.map(({ date, mode, amount }) => ({ day: date, series: mode, value: amount })),
        ),
        statistics: { total_collected: String(sum(payments)) },
      },
      current_financial_year,
    });
  });

  const studentRecord = ({ id, admission_no, full_name, batch }: Student) => ({
    id,
    admission_no,
    full_name,
    batch_name: batch.full_name,
  });

  members.get('/api/finance_transactions/statistics_report', head, (c) => {
    const { school } = c.var;
    const range = rangeIn(c);
    if (!range) return c.json(UNREADABLE, 422);
    const payments = paymentsOf(school).filter(({ date }) => range.isIn(date));
    // The set compares student objects by identity and keeps the order of their first payments:
    // three payments by two students give two rows. The type allows null for a row whose student
    // is gone.
    const rows: { student: object | null }[] = [
      ...new Set(payments.map(({ fee }) => fee.student)),
    ].map((student) => ({ student: studentRecord(student) }));
    // One student has left the school, and their record was deleted.
    if (rows.length > 5 && school.client_id === 'riverside') rows[4] = { student: null };
    // `fee_collected` covers the whole range, not just the page that is sent. The 16 must be the
    // same in both calls, or the page count would not fit the pages.
    return c.json({
      success: true,
      data: pageOf(rows, c.req.query('page'), 16),
      fee_collected: sum(payments).toFixed(2),
      pagination: pagination(rows, 16),
    });
  });

  members.get('/api/finance_transactions/students_with_transactions', head, (c) => {
    const { school } = c.var;
    const range = rangeIn(c);
    // Without a `student_id` this compares with NaN, which equals no id, so the request ends in
    // the 422 below.
    const student = school.students.find(({ id }) => id === Number(c.req.query('student_id')));
    if (!range || !student) return c.json(UNREADABLE, 422);
    const fees = feesOf(school).filter((fee) => fee.student === student);
    const rows = paymentsOf(school, fees)
      .filter(({ date }) => range.isIn(date))
      .map(({ receipt_no, date, amount, fee }) => ({
        id: receipt_no,
        fee_collection_name: fee.name,
        transaction_date: date,
        amount,
      }));
    return c.json({
      success: true,
      data: pageOf(rows, c.req.query('page'), 6),
      student: studentRecord(student),
      pagination: pagination(rows, 6),
    });
  });

  members.get('/api/fee_accounts', head, (c) => {
    const names = ACCOUNTS[c.var.school.locale === 'ar' ? 'ar' : 'en'];
    const accounts = names.map((name, index) => ({ id: 41 + index, name }));
    return c.json({
      success: true,
      data: listFor(c.var.school, c.var.school.client_id === 'hilltop' ? [] : accounts),
    });
  });

  /** The income and expenses for the range of days and the fee account that a request names. */
  const ledgerFor = (c: SchoolContext) => {
    const year = financialYearOf(c.var.school);
    const range = rangeIn(c, year);
    // A missing account gives NaN and an empty one 0. Both count as no filter, so bookings of all
    // accounts remain. Id 42 selects bookings whose account is 1.
    const account = Number(c.req.query('fee_account_id'));
    if (!range || !year) return undefined;
    const bookings = bookingsOf(c.var.school).filter(
      (booking) => range.isIn(booking.day) && (!account || booking.account === account - 41),
    );
    const income = bookings.filter(({ isIncome }) => isIncome);
    const expense = bookings.filter(({ isIncome }) => !isIncome);
    const statistics = { total_income: sum(income), total_expense: sum(expense) };
    return { year, bookings, income, expense, statistics };
  };
  // Call this only after `ledgerFor` has returned undefined. If the school has a financial year,
  // the range must have been the reason.
  const refusal = (c: SchoolContext) =>
    financialYearOf(c.var.school)
      ? c.json(UNREADABLE, 422)
      : c.json({ error: 'TransactionStatisticsQuery::NoFinancialYear' }, 500);

  members.get('/api/analytics/income_and_expenses', head, (c) => {
    const ledger = ledgerFor(c);
    if (!ledger) return refusal(c);
    const entries = ledger.bookings.map(({ day, amount, isIncome }) => ({
      day,
      series: isIncome ? 'income' : 'expense',
      value: amount,
    }));
    return c.json({
      success: true,
      data: { graph_data: graphOf(entries), statistics: ledger.statistics },
      current_financial_year: ledger.year,
    });
  });

  members.get('/api/finance_transactions/income_and_expenses', head, (c) => {
    const ledger = ledgerFor(c);
    if (!ledger) return refusal(c);
    const names = CATEGORIES[c.var.school.locale === 'ar' ? 'ar' : 'en'];
    // Groups keep the order in which their categories first occur. An id is just the place in this
    // list: the first category of the income and the first of the expenses both get 61.
    const categories = (bookings: Booking[]) =>
      [...Map.groupBy(bookings, ({ category }) => category)].map(([category, rows], index) => ({
        id: 61 + index,
        category_name: names[category],
        amount: sum(rows),
      }));
    const { school } = c.var;
    return c.json({
      success: true,
      data: {
        income_list: listFor(school, categories(ledger.income)),
        expense_list: listFor(school, categories(ledger.expense)),
      },
      statistics: ledger.statistics,
    });
  });
};
