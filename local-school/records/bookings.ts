/*
 * Builds the list of a school's income and expenses. paymentsOf flattens the payments of the fees
 * and keeps the fee with each one, because bookingsOf needs its finance_type for the category and
 * the account. Expenses and donations don't come from fees but are generated by date and weekday.
 * Both kinds end up as a Booking, whose category is a key into the labels of either language.
 */
import { feesOf, type Fee } from './fees.ts';
import { chance, daysFromNow, dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

export const CATEGORIES = {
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
/**
 * The keys come from the English labels alone, so a new category needs a label under `ar` too.
 */
type Category = keyof (typeof CATEGORIES)['en'];

export interface Booking {
  day: string;
  category: Category;
  amount: number;
  isIncome: boolean;
  /** The index of the fee account. The third account has no bookings yet. */
  account: number;
}

/** Starts with Sunday. */
const EXPENSE_OF_WEEKDAY: (Category | undefined)[] = [
  undefined,
  'salaries',
  'material',
  'salaries',
  'buildings',
  'salaries',
];

/** All income and expenses except the fees. */
const otherBookingsOf = perSchool((): Booking[] => {
  const bookings: Booking[] = [];
  for (let daysAgo = 330; daysAgo >= 0; daysAgo--) {
    const date = daysFromNow(-daysAgo);
    const category = EXPENSE_OF_WEEKDAY[date.getDay()];
    const day = dayText(date);
    // Saturday is past the end of the table, so like Sunday it gives undefined and no expense. A
    // chance of 0.5 gives 400 + 600 / 4 = 550.
    if (category)
      bookings.push({
        day,
        category,
        amount: 400 + Math.floor(chance(daysAgo) * 1200) / 4,
        isIncome: false,
        account: 0,
      });
    if (date.getDate() === 10)
      bookings.push({ day, category: 'donations', amount: 350, isIncome: true, account: 0 });
  }
  return bookings;
});

export const paymentsOf = (school: School, fees: Fee[] = feesOf(school)) =>
  fees.flatMap((fee) => fee.payments.map((payment) => ({ ...payment, fee })));

export const bookingsOf = (school: School): Booking[] => [
  ...paymentsOf(school).map(({ date, amount, fee }) => ({
    day: date,
    category: fee.finance_type,
    amount,
    isIncome: true,
    account: fee.finance_type === 'FinanceFee' ? 0 : 1,
  })),
  ...otherBookingsOf(school),
];
