/*
 * Builds a school's sample fees and works out what is owed on them. `feesOf` collects the fees in
 * one list through its inner `add`: paid tuition for the students first, then fees for the student
 * of one account, and Arabic names last. Totals aren't stored, so `totalOf` and `dueOf` add up the
 * item lists on each call, and a payment that `pay` appends lowers the due amount at once.
 */
import type { Batch, Student } from './people.ts';
import { chance, daysFromNow, dayText } from './samples.ts';
import { perSchool, type School } from './schools.ts';

/** A student's fee, with its payments. */
export interface Fee {
  id: number;
  student: Student;
  /** The class that the student had to pay for. Some students still owe a fee for last year's class. */
  batch: Batch;
  finance_type: 'FinanceFee' | 'HostelFee' | 'TransportFee';
  name: string;
  due_date: string;
  particulars: Amount[];
  discounts: (Amount & { group: string })[];
  fines: Amount[];
  taxes: Amount[];
  payments: Payment[];
}

interface Amount {
  name: string;
  amount: number;
}

export interface Payment {
  receipt_no: string;
  date: string;
  mode: string;
  amount: number;
}

const PAYMENT_MODES = [
  'Online Payment',
  'Cash',
  'Cheque',
  'Card Payment',
  'DD',
  'Others',
  'Bank transfer',
];

const ARABIC: Record<string, string> = {
  'Tuition fee': 'الرسوم الدراسية',
  'Laboratory fee': 'رسوم المختبر',
  'Two weeks late': 'تأخير أسبوعين',
  'Bus, second half of the year': 'الحافلة، النصف الثاني من العام',
  'Boarding house': 'السكن الداخلي',
  'Journey to the lighthouse, with two nights in a youth hostel':
    'رحلة إلى المنارة مع ليلتين في بيت الشباب',
  Train: 'القطار',
  'Two nights with breakfast': 'ليلتان مع الإفطار',
  'Whole class travels': 'سفر الصف كله',
  Choir: 'الجوقة',
  'Early train': 'القطار المبكر',
  'Second child': 'الطفل الثاني',
  'Late registration': 'تسجيل متأخر',
  'City tax': 'ضريبة المدينة',
};

const sum = (amounts: Amount[] | Payment[]) =>
  amounts.reduce((total, { amount }) => total + amount, 0);
/**
 * Sums of decimal amounts carry binary noise: 0.1 + 0.2 gives 0.30000000000000004, which becomes
 * 0.3 here. Without this, a fully paid fee could show a tiny rest.
 */
const roundToCents = (amount: number) => Math.round(amount * 100) / 100;

/** The full amount of a fee. */
export const totalOf = ({ particulars, discounts, fines, taxes }: Fee): number =>
  roundToCents(sum(particulars) - sum(discounts) + sum(fines) + sum(taxes));
/** The amount that is still to pay. */
export const dueOf = (fee: Fee): number => roundToCents(totalOf(fee) - sum(fee.payments));

/** All fees of a school. For one student: `feesOf(school).filter((fee) => fee.student === student)`. */
export const feesOf = perSchool((school): Fee[] => {
  const fees: Fee[] = [];
  const add = (
    student: Student,
    name: string,
    dueIn: number,
    amount: number,
    rest?: Partial<Fee>,
  ): Fee => {
    // Ids follow from the list length, 701 then 702, so they stay unique only while fees are
    // appended and not removed. `rest` is spread last and replaces defaults, such as the single
    // particular made from `amount`.
    const fee: Fee = {
      id: 701 + fees.length,
      student,
      batch: student.batch,
      finance_type: 'FinanceFee',
      name,
      due_date: dayText(daysFromNow(dueIn)),
      particulars: [{ name, amount }],
      discounts: [],
      fines: [],
      taxes: [],
      payments: [],
      ...rest,
    };
    fees.push(fee);
    return fee;
  };

  // Tuition fees for nine of the last ten months, paid with all payment modes, but never on a Sunday.
  school.students.forEach((student, index) => {
    // Month 5 is skipped, so the names run from 1 to 10 without "Tuition fee 6".
    for (let month = 10; month > 0; month--) {
      if (month === 5) continue;
      const fee = add(student, `Tuition fee ${11 - month}`, 3 - 30 * month, 240);
      const paidOn = daysFromNow(-30 * month + Math.floor(chance(student.id, month) * 30));
      // `getDay()` is 0 on a Sunday, and the payment moves to the Saturday before. On the first of
      // a month, `setDate(0)` gives the last day of the previous month.
      if (!paidOn.getDay()) paidOn.setDate(paidOn.getDate() - 1);
      pay(school, fee, 240, PAYMENT_MODES[(index + month) % PAYMENT_MODES.length], dayText(paidOn));
    }
  });

  const student = school.accounts.find(({ username }) => username === 'student')!.students[0];
  const decimals = school.client_id === 'alnoor' ? 0 : 0.5;
  add(student, 'Laboratory fee', -12, 80 + decimals, {
    batch: school.batches.at(0),
    fines: [{ name: 'Two weeks late', amount: 5 }],
  });
  add(student, 'Tuition fee', 0, 1500);
  add(student, 'Bus, second half of the year', 1, 210 + decimals, { finance_type: 'TransportFee' });
  add(student, 'Boarding house', 2, 640, { finance_type: 'HostelFee' });
  // The 400 has no effect, because `particulars` replaces the default. With decimals of 0.5 the
  // total is 400 - 70 + 7.5 + 6 = 343.5.
  add(student, 'Journey to the lighthouse, with two nights in a youth hostel', 5, 400, {
    particulars: [
      { name: 'Train', amount: 120 },
      { name: 'Two nights with breakfast', amount: 280 },
    ],
    discounts: [
      { group: 'Batch-wise', name: 'Whole class travels', amount: 20 },
      { group: 'Student-wise', name: 'Choir', amount: 10 },
      { group: 'Finance fee particular-wise', name: 'Early train', amount: 15 },
      { group: 'Student category-wise', name: 'Second child', amount: 25 },
    ],
    fines: [{ name: 'Late registration', amount: 7 + decimals }],
    taxes: [{ name: 'City tax', amount: 6 }],
  });
  if (school.client_id === 'hilltop') {
    add(school.students[0], 'Tuition fee', -40, 1500);
    for (let week = 1; week <= 56; week++)
      add(student, `Swimming lesson ${week}`, 5 + 3 * week, 12.5);
  }
  // The pattern takes the name up to a final number, so "Tuition fee 3" keeps its " 3". A name
  // that `ARABIC` lacks would become the text "undefined", so each name used in such a school
  // needs an entry.
  if (school.locale === 'ar')
    for (const fee of fees)
      for (const item of [fee, ...fee.particulars, ...fee.discounts, ...fee.fines, ...fee.taxes])
        item.name = item.name.replace(/^.+?(?= \d+$|$)/, (english) => ARABIC[english]);
  return fees;
});

/** Adds a payment. By default, its date is today. */
export function pay(
  { client_id }: School,
  fee: Fee,
  amount: number,
  mode = 'Online Payment',
  date = dayText(new Date()),
): Payment {
  // The last part counts the payments already there, so it must be worked out before the push. The
  // first payment of fee 701 at `hilltop` gets H701-1.
  const receipt_no = `${client_id[0].toUpperCase()}${fee.id}-${fee.payments.length + 1}`;
  const payment = { receipt_no, date, mode, amount };
  fee.payments.push(payment);
  return payment;
}
