/*
 * Answers an administrator's questions about who was away and what money came and went. Most
 * routes first turn query text into a day or a range and refuse with 422 if that fails, then
 * gather rows and send a page of them or totals. Days travel as "2024-03-05" text, so plain string
 * comparison puts them in order. For the ledger routes, fee payments and the other bookings are
 * brought into one shape, filtered by range and account, and then summed, grouped or drawn as a
 * graph.
 */
import { listFor, only, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import { absencesOf } from '../records/attendance.ts';
import { academicYearsOf, dateOf, financialYearOf, isSchoolDay } from '../records/days.ts';
import { feesOf, type Fee } from '../records/fees.ts';
import { employeesAway } from '../records/leave.ts';
import type { Student } from '../records/people.ts';
import { chance, daysFromNow, dayText } from '../records/samples.ts';
import { perSchool, type School } from '../records/schools.ts';

/** Reads a day as the app writes it: "05/03/2024" is 5 March, "Tue Mar 05 2024", "2024-03-05". */
function dayIn(text = ''): string | undefined {
  // Without a match, exec gives null and the empty list leaves day undefined, so the text goes to
  // dateOf as it stands. With slashes the day comes first: "05/03/2024" is turned round to
  // "2024-03-05" before it is parsed.
  const [, day, month, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(text) ?? [];
  const date = dateOf(day ? `${year}-${month}-${day}` : text);
  if (!isNaN(date.getTime())) return dayText(date);
  // Only text shaped like "Tue Mar 05 2024" reaches the built-in parser, which reads it as local
  // midnight. Other text gives undefined, which the routes answer with 422.
  return /^\w{3} \w{3} \d\d \d{4}$/.test(text) ? dayText(new Date(text)) : undefined;
}

const YEAR = 365;

/** The first and last day that a request asks for; without a year, 365 days are just that. */
export function rangeIn(
  c: SchoolContext,
  year?: { start_date: string; end_date: string },
): { isIn: (day: string) => boolean } | undefined {
  const { date_range, start_date, end_date } = c.req.query();
  // A missing date_range becomes NaN, which is falsy like 0, so both lead to start_date and
  // end_date below.
  const days = Number(date_range);
  // The year is tried first, because 365 would otherwise count as a plain number of days. A
  // date_range of 30 runs from 30 days ago to today, which is 31 days with both ends.
  const [first, last] =
    days === YEAR && year
      ? [year.start_date, year.end_date]
      : days
        ? [dayText(daysFromNow(-days)), dayText(new Date())]
        : [dayIn(start_date), dayIn(end_date)];
  // Both ends belong to the range. If either cannot be read there is no range at all, and callers
  // must check for that. A first day after the last gives a range that holds no day.
  return first && last ? { isIn: (day) => first <= day && day <= last } : undefined;
}

/** "2026-10-05": { Cash: 240 }, newest first; without a day it is a list. */
export function graphOf(entries: { day: string; series: string; value: number }[]) {
  const graph: Record<string, Record<string, number>> = {};
  // The order of the answer comes from this sort: an object keeps keys such as "2026-10-05" in the
  // order of insertion. toSorted leaves the caller's list as it was.
  for (const { day, series, value } of entries.toSorted((a, b) => b.day.localeCompare(a.day))) {
    graph[day] ??= {};
    // Entries of the same day and series add up: 100 and 140 in Cash on one day become { Cash: 240
    // }.
    graph[day][series] = (graph[day][series] ?? 0) + value;
  }
  return entries.length ? graph : [];
}

/**
 * Takes the rows before they are cut into pages: 41 rows at 20 per page make 3 pages, and no rows
 * make 0. The size must be the one that the route gives to pageOf.
 */
export const pagination = (rows: unknown[], per_page: number) => ({
  total_records: rows.length,
  total_pages: Math.ceil(rows.length / per_page),
  per_page,
});

export const UNREADABLE = { error: 'The dates could not be read.' };

/**
 * No rows give 0, so an empty range still has a total.
 */
const sum = (rows: { amount: number }[]) => rows.reduce((total, { amount }) => total + amount, 0);

/**
 * The position counts, not the name: /api/fee_accounts derives the id from it and Booking.account
 * refers to it. Both languages need the same order.
 */
const ACCOUNTS = {
  en: ['School fees', 'Bus and boarding house', 'Building fund'],
  ar: ['الرسوم المدرسية', 'النقل والسكن', 'صندوق البناء'],
};
/**
 * The first three keys are values of a fee's finance_type; the others are set by otherBookingsOf.
 * A new key belongs in both languages, since the report looks names up in either.
 */
const CATEGORIES = {
  en: {
    FinanceFee: 'Tuition fees',
    TransportFee: 'Transport',
    HostelFee: 'Boarding house',
    donations: 'Donations',
    salaries: 'Salaries',
    buildings: 'Maintenance of buildings and grounds',
    material: 'Teaching material',
  },
  ar: {
    FinanceFee: 'الرسوم الدراسية',
    TransportFee: 'النقل',
    HostelFee: 'السكن الداخلي',
    donations: 'التبرعات',
    salaries: 'الرواتب',
    buildings: 'صيانة المباني والساحات',
    material: 'الوسائل التعليمية',
  },
};
type Category = keyof (typeof CATEGORIES)['en'];

/**
 * The common shape of fee payments and other bookings. The direction lies in isIncome alone; an
 * expense has a positive amount too.
 */
interface Booking {
  day: string;
  category: Category;
  amount: number;
  isIncome: boolean;
  /** The first fee account, or the second; the third has had none yet. */
  account: number;
}

/** By day of the week. */
const SPENT_ON: (Category | undefined)[] = [
  undefined,
  'salaries',
  'material',
  'salaries',
  'buildings',
  'salaries',
];

/** What the school has earned and spent beside the fees. */
const otherBookingsOf = perSchool((): Booking[] => {
  const bookings: Booking[] = [];
  // Runs from 330 days ago up to and including today, oldest first.
  for (let ago = 330; ago >= 0; ago--) {
    const date = daysFromNow(-ago);
    // getDay counts from Sunday as 0. Sunday is undefined in the table and Saturday, 6, lies
    // beyond its end, so nothing is spent at weekends.
    const category = SPENT_ON[date.getDay()];
    const day = dayText(date);
    // Rounding down before the division by 4 keeps amounts to quarters: a chance of 0.5 gives 400
    // + 600 / 4 = 550. Quarters are exact in floating point, so the sums show no stray decimals.
    if (category)
      bookings.push({
        day,
        category,
        amount: 400 + Math.floor(chance(ago) * 1200) / 4,
        isIncome: false,
        account: 0,
      });
    // This stands outside the check for a category, so a donation is also booked when the tenth
    // falls on a weekend.
    if (date.getDate() === 10)
      bookings.push({ day, category: 'donations', amount: 350, isIncome: true, account: 0 });
  }
  return bookings;
});

/**
 * Puts all payments in one flat list and gives each its fee, through which callers reach the
 * student, the name and the finance_type. Pass a shorter list of fees to look at just those.
 */
const paymentsOf = (school: School, fees: Fee[] = feesOf(school)) =>
  fees.flatMap((fee) => fee.payments.map((payment) => ({ ...payment, fee })));

/**
 * Tuition goes to account 0 and every other type of fee to account 1. The result is not sorted by
 * day; graphOf sorts for itself, and sums do not need it.
 */
const bookingsOf = (school: School): Booking[] => [
  ...paymentsOf(school).map(({ date, amount, fee }) => ({
    day: date,
    category: fee.finance_type,
    amount,
    isIncome: true,
    account: fee.finance_type === 'FinanceFee' ? 0 : 1,
  })),
  ...otherBookingsOf(school),
];

/** Who was away on a day, and when; who came late was there. */
function absenteesOn(school: School, day: string, batch?: number) {
  // A batch of 0 or NaN means every batch. Routes rely on this, as Number gives NaN when the query
  // has no batch_id.
  const ofDay = absencesOf(school).filter(
    ({ student, ...one }) => one.day === day && (!batch || student.batch.id === batch),
  );
  // Keyed by student, so that two entries on one day count as one absence; the session of the
  // later entry stays.
  const absent = new Map<Student, string>();
  // An entry without a label counts as an absence. If forenoon and afternoon are equal it is a
  // full day, otherwise the one that is set gives its name.
  for (const { student, forenoon, afternoon, label } of ofDay)
    if (label?.attendance_type !== 'Late')
      absent.set(
        student,
        forenoon === afternoon ? 'full_day' : forenoon ? 'forenoon' : 'afternoon',
      );
  // Needs the finished map: a student with both a late entry and an absence on this day counts
  // only as absent.
  const late = new Set(ofDay.map(({ student }) => student).filter((one) => !absent.has(one)));
  return { absent: [...absent], late: late.size };
}

/** What the head reads about the school's attendance and money. */
export const feature: Feature = ({ members }) => {
  // Each route of this feature takes this check before its handler. A new route must name it too,
  // as the handlers do not look at rights themselves.
  const head = only(({ rights }) => rights.includes('administrator'));
  // Sent with status 500 for a day that could be read but is no school day, whereas an unreadable
  // day gets 422.
  const closed = { error: 'AttendanceStatisticsQuery::InvalidStatistics' };

  members.get('/api/employee_departments', head, (c) =>
    c.json({ success: true, data: listFor(c.var.school, c.var.school.departments) }),
  );

  members.get('/api/analytics/student_attendance', head, (c) => {
    const { school } = c.var;
    const day = dayIn(c.req.query('date'));
    const batch = Number(c.req.query('batch_id'));
    if (!day) return c.json(UNREADABLE, 422);
    if (!isSchoolDay(school, day)) return c.json(closed, 500);
    // The batch narrows the students and both absence counts, but not batch_count.
    // todays_absentees is about the current day, whatever date was asked for.
    const statistics = {
      batch_count: school.batches.length,
      students_count: school.students.filter((one) => !batch || one.batch.id === batch).length,
      absent_count: absenteesOn(school, day, batch).absent.length,
      todays_absentees: absenteesOn(school, dayText(new Date()), batch).absent.length,
    };
    return c.json({ success: 1, data: { statistics } });
  });

  members.get('/api/student_attendances/statistics_report', head, (c) => {
    const { school } = c.var;
    const day = dayIn(c.req.query('date'));
    const batch = Number(c.req.query('batch_id'));
    if (!day) return c.json(UNREADABLE, 422);
    if (!isSchoolDay(school, day)) return c.json(closed, 500);
    const { absent, late } = absenteesOn(school, day, batch);
    // Inside this callback, batch is the student's own batch and hides the number from the query.
    // Further down, in the statistics, it is the number again.
    const rows = absent.map(([{ admission_no, full_name, batch }, session]) => ({
      admission_no,
      student_name: full_name,
      session,
      batch_name: batch.full_name,
    }));
    // absent_count and the pagination describe all rows, while data holds just the page asked for.
    return c.json({
      success: true,
      data: listFor(school, pageOf(rows, c.req.query('page'), 20)),
      statistics: {
        students_count: school.students.filter((one) => !batch || one.batch.id === batch).length,
        late_count: late,
        absent_count: rows.length,
      },
      pagination: pagination(rows, 20),
    });
  });

  /** The employees of a department, or all, and who of them is away. */
  const staffOn = (c: SchoolContext, day: string) => {
    // As with batches, a missing department_id becomes NaN and means all departments.
    const department = Number(c.req.query('department_id'));
    const isMeant = (one: School['employees'][number]) =>
      !department || one.department.id === department;
    // Both values go through the same test, so the number away always refers to the staff who are
    // counted beside it.
    return {
      employees_count: c.var.school.employees.filter(isMeant).length,
      away: employeesAway(c.var.school, day).filter(({ employee }) => isMeant(employee)),
    };
  };

  members.get('/api/analytics/employee_attendance', head, (c) => {
    const day = dayIn(c.req.query('date'));
    if (!day) return c.json(UNREADABLE, 422);
    if (!isSchoolDay(c.var.school, day)) return c.json(closed, 500);
    const { employees_count, away } = staffOn(c, day);
    // staffOn runs a second time for today, with the same department. department_count covers the
    // whole school.
    const statistics = {
      department_count: c.var.school.departments.length,
      employees_count,
      absent_count: away.length,
      todays_absentees: staffOn(c, dayText(new Date())).away.length,
    };
    return c.json({ success: true, data: { statistics } });
  });

  members.get('/api/employee_attendances/statistics_report', head, (c) => {
    const day = dayIn(c.req.query('date'));
    if (!day) return c.json(UNREADABLE, 422);
    if (!isSchoolDay(c.var.school, day)) return c.json(closed, 500);
    const { employees_count, away } = staffOn(c, day);
    // Unlike the report on students, this one says only that it was half a day, not which half.
    const rows = away.map(({ employee, type, half_day }) => ({
      employee_name: employee.full_name,
      department_name: employee.department.name,
      leave_type: type.name,
      attendance_type: half_day ? 'half_day' : 'full_day',
    }));
    return c.json({
      success: true,
      data: listFor(c.var.school, pageOf(rows, c.req.query('page'), 20)),
      statistics: { employees_count, absent_count: rows.length },
      pagination: pagination(rows, 20),
    });
  });

  members.get('/api/analytics/fee_collected', head, (c) => {
    const { school } = c.var;
    // The year must be known before the range, because a date_range of 365 stands for exactly this
    // year.
    const current_financial_year = financialYearOf(school);
    if (!current_financial_year)
      return c.json({ error: 'FeeStatisticsQuery::NoFinancialYear' }, 500);
    const range = rangeIn(c, current_financial_year);
    if (!range) return c.json(UNREADABLE, 422);
    const payments = paymentsOf(school).filter(({ date }) => range.isIn(date));
    // The graph has one series for each mode of payment. The total is sent as text, the graph's
    // values as numbers.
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
    // No year is passed here, so 365 means the last 365 days up to today.
    const range = rangeIn(c);
    if (!range) return c.json(UNREADABLE, 422);
    const payments = paymentsOf(school).filter(({ date }) => range.isIn(date));
    // The set compares students by identity and keeps the order of their first payment: payments
    // by A, B and A give two rows, A and B.
    const rows: { student: object | null }[] = [
      ...new Set(payments.map(({ fee }) => fee.student)),
    ].map((student) => ({ student: studentRecord(student) }));
    // Somebody has left, and his record with him.
    if (rows.length > 5 && school.client_id === 'riverside') rows[4] = { student: null };
    // The total comes from the payments and not from the rows, so a row without a student does not
    // change it. 240 is sent as "240.00".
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
    // A missing student_id becomes NaN, which equals no id. An unknown student then gets the same
    // refusal as an unreadable range.
    const student = school.students.find(({ id }) => id === Number(c.req.query('student_id')));
    if (!range || !student) return c.json(UNREADABLE, 422);
    // Compares objects, not ids, so a fee must hold the very student that school.students holds.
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
    // The ids are 41, 42 and 43. ledgerFor subtracts the same 41 to get back to the position, so
    // the two must change together.
    const accounts = names.map((name, index) => ({ id: 41 + index, name }));
    return c.json({
      success: true,
      data: listFor(c.var.school, c.var.school.client_id === 'hilltop' ? [] : accounts),
    });
  });

  /** What was earned and spent in the range and account that a request names. */
  const ledgerFor = (c: SchoolContext) => {
    const year = financialYearOf(c.var.school);
    const range = rangeIn(c, year);
    // Account 42 gives position 1, the transport and boarding fees. Without an id this is NaN and
    // all accounts count.
    const account = Number(c.req.query('fee_account_id'));
    // Two different failures end in the same undefined; refusal tells them apart.
    if (!range || !year) return undefined;
    const bookings = bookingsOf(c.var.school).filter(
      (one) => range.isIn(one.day) && (!account || one.account === account - 41),
    );
    const income = bookings.filter(({ isIncome }) => isIncome);
    const expense = bookings.filter(({ isIncome }) => !isIncome);
    const statistics = { total_income: sum(income), total_expense: sum(expense) };
    return { year, bookings, income, expense, statistics };
  };
  // Call this only after ledgerFor gave nothing. If the school has a financial year, the range
  // must have been the problem.
  const refusal = (c: SchoolContext) =>
    financialYearOf(c.var.school)
      ? c.json(UNREADABLE, 422)
      : c.json({ error: 'TransactionStatisticsQuery::NoFinancialYear' }, 500);

  members.get('/api/analytics/income_and_expenses', head, (c) => {
    const ledger = ledgerFor(c);
    if (!ledger) return refusal(c);
    // Reduces the categories to two series, so each day shows at most one income and one expense.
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
    // Groups come in the order in which their categories first appear. The ids count from 61
    // within each list, so they hold for one answer only: the first income and the first expense
    // both have 61.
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

/** The year in which pupils are admitted now; Hilltop has none. */
export const currentYearOf = (school: School) =>
  academicYearsOf(school).find(({ is_active }) => is_active);
