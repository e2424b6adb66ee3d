/*
 * Answers the app's questions about fees: what is due, what is paid, the details of one fee, an
 * overview for paying several, and the start and result of a payment. Nearly all replies begin
 * with `feesFor`, which narrows the fees to the current student and sets the school's rules for
 * money and payment. To pay several fees, the app first trades its selection for a token, under
 * which the order is stored for the payment pages.
 */
import { randomUUID } from 'node:crypto';
import { documentLink } from '../servers/documents.ts';
import { listFor, only, type Feature, type SchoolContext } from '../feature.ts';
import { ordersOf, paymentUrl } from '../servers/payments.ts';
import { dueOf, feesOf, totalOf, type Fee } from '../records/fees.ts';
import type { School } from '../records/schools.ts';

/**
 * Translates the stored kind of fee into the word that the app shows and sends back as `type` when
 * it asks for the details.
 */
const TYPES = { FinanceFee: 'general', HostelFee: 'hostel', TransportFee: 'transport' };

/**
 * An amount of 1200 reads "1200" at alnoor and "1200.00" at the other schools.
 */
const precisionOf = ({ client_id }: School) => (client_id === 'alnoor' ? 0 : 2);
const paymentOrderOf = ({ client_id }: School) =>
  client_id === 'hilltop' ? 'due_date' : undefined;
const sum = (amounts: { amount: number }[]) =>
  amounts.reduce((total, { amount }) => total + amount, 0);
/**
 * Days written year first with leading zeros sort by date when compared as texts.
 */
const byDueDate = (a: Fee, b: Fee) => a.due_date.localeCompare(b.due_date);

/** Returns "23 Dec 2026" for "2026-12-23". */
function longDay(day: string): string {
  // `toDateString` gives "Wed Dec 23 2026", and the first part is dropped. The added time makes
  // the day local; a date alone would be read as UTC and could become the day before in zones west
  // of it.
  const [, month, date, year] = new Date(`${day}T00:00`).toDateString().split(' ');
  return `${date} ${month} ${year}`;
}

/** The fees of the student, or of the guardian's child. */
function feesFor(c: SchoolContext) {
  const { school, studentId } = c.var;
  // Other students' fees are removed here, so an id from a request can only find a fee of the
  // current student.
  const fees = feesOf(school).filter(({ student }) => student.id === studentId);
  const money = (amount: number) => amount.toFixed(precisionOf(school));
  // `open` holds the fees with an amount still due, earliest first; the filter makes a copy, so
  // sorting it leaves `all` in its own order. Riverside allows paying in parts, hilltop only in
  // full and alnoor not at all. Only the first student of hilltop is blocked.
  return {
    school,
    money,
    all: fees,
    open: fees.filter(dueOf).sort(byDueDate),
    blocked: school.client_id === 'hilltop' && studentId === school.students[0].id,
    payment: {
      payment_enabled: school.client_id !== 'alnoor',
      partial_payment_enabled: school.client_id === 'riverside',
    },
  };
}

/** The fees of a student, and their payments. */
export const feature: Feature = ({ members }) => {
  const families = only(({ role }) => role !== 'employee');

  members.get('/api/finances/fee_dues', families, (c) => {
    const { school, money, open } = feesFor(c);
    return c.json({
      success: true,
      payment_order: paymentOrderOf(school),
      fees: {
        fees_details: listFor(
          school,
          open.map((fee) => {
            const { url, session_id } = documentLink(`Invoice ${fee.name}`);
            return {
              name: fee.name,
              collection_id: fee.id,
              type: TYPES[fee.finance_type],
              due_date: fee.due_date,
              amount_to_pay: money(dueOf(fee)),
              // Fees for the boarding house have no invoice.
              ...(fee.finance_type !== 'HostelFee' && { target_url: url, session_id }),
            };
          }),
        ),
        total_fee_due: money(open.reduce((total, fee) => total + dueOf(fee), 0)),
        all_payment_enabled: true,
        currency_type: school.currency,
      },
    });
  });

  members.get('/api/finances/paid_fees', families, (c) => {
    const { school, money, all } = feesFor(c);
    // Fees with nothing left to pay count as paid. The filter's copy is reversed, so `all` keeps
    // its order.
    const paid = all.filter((fee) => !dueOf(fee)).reverse();
    return c.json({
      success: true,
      fees: {
        fees_details: listFor(
          school,
          paid.map((fee) => {
            // A fee can be settled without any payment, for example by a full discount. It then
            // has no date and a paid amount of zero.
            const { url, session_id } = documentLink(`Invoice ${fee.name}`);
            return {
              name: fee.name,
              collection_id: fee.id,
              type: TYPES[fee.finance_type],
              transaction_date: fee.payments.at(-1)?.date,
              paid_amount: money(sum(fee.payments)),
              target_url: url,
              session_id,
            };
          }),
        ),
        currency_type: school.currency,
      },
    });
  });

  members.get('/api/finances/:id/fee_details/', families, (c) => {
    const { school, money, all, open, blocked, payment } = feesFor(c);
    // Id and type must both match: a TransportFee is found only with `type=transport`, even if the
    // id is right.
    const fee = all.find(
      ({ id, finance_type }) =>
        id === Number(c.req.param('id')) && TYPES[finance_type] === c.req.query('type'),
    );
    if (!fee) return c.json({ error: 'This fee is not there.' }, 404);
    const lines = (amounts: { name: string; amount: number }[]) =>
      amounts.map(({ name, amount }) => ({ name, amount_with_precision: money(amount) }));
    // The remaining amount stays a number here because it also decides `paid`: 0 means that the
    // fee is settled.
    const due = dueOf(fee);
    // Amounts differ in form on purpose of the reply's fields: `total_fees` is a formatted text,
    // while the totals of discounts, fines and taxes are plain numbers. `due_amount` depends on
    // the school: 12.5 is "12.50" at riverside and 12.5 elsewhere. Only hilltop, which has a
    // payment order, reports earlier unpaid fees. Discounts are gathered by group, in the order in
    // which the groups first appear.
    return c.json({
      success: true,
      payment_order: paymentOrderOf(school),
      earlier_due_date_present:
        !!paymentOrderOf(school) && open.some((other) => other.due_date < fee.due_date),
      blocked,
      fees: {
        full_name: fee.student.full_name,
        admission_no: fee.student.admission_no,
        currency_type: school.currency,
        online_payment_details: { ...payment, payment_url: paymentUrl(school, fee, money(due)) },
        fee_details: {
          name: fee.name,
          paid: !due,
          due_amount: school.client_id === 'riverside' ? money(due) : due,
          due_date: fee.due_date,
          total_amount_to_pay: money(totalOf(fee)),
          total_amount_paid: money(sum(fee.payments)),
          batch_course_name: fee.batch.course.course_name,
          batch_name: fee.batch.name,
          tax_enabled: !!fee.taxes.length,
          summary: {
            total_fees: money(sum(fee.particulars)),
            total_discount: sum(fee.discounts),
            total_fine: sum(fee.fines),
            total_tax: sum(fee.taxes),
          },
          summary_link: documentLink(`Summary ${fee.name}`),
          particulars: lines(fee.particulars),
          discounts: listFor(
            school,
            [...new Set(fee.discounts.map(({ group }) => group))].map((name) => ({
              name,
              data: lines(fee.discounts.filter(({ group }) => group === name)),
            })),
          ),
          fine: listFor(
            school,
            fee.fines.map(({ name, amount }) => ({
              fine_name: name,
              fine_amount_with_precision: money(amount),
            })),
          ),
          taxes: listFor(school, lines(fee.taxes)),
          payment_receipts: listFor(
            school,
            fee.payments.map(({ receipt_no, date, mode, amount }) => ({
              receipt_no,
              transaction_date: longDay(date),
              payment_mode_text: mode,
              amount_with_precision: money(amount),
              link: documentLink(`Receipt ${receipt_no}`),
            })),
          ),
        },
      },
    });
  });

  members.get('/api/finances/pay_all_fees', families, (c) => {
    const { school, money, all, open, blocked, payment } = feesFor(c);
    const student = c.var.account.students.find(({ id }) => id === c.var.studentId)!;
    // The student's own class comes first, even without fees. The set compares objects, so a class
    // appears once only if all fees share the same instance.
    const batches = [...new Set([student.batch, ...all.map(({ batch }) => batch)])];
    // Without a `batch_id` the current class is chosen.
    const batchId = Number(c.req.query('batch_id') ?? student.batch.id);
    // Receipts come from all classes and also from fees that are only partly paid. They are sorted
    // while the dates are still year first, since texts like "23 Dec 2026" would sort by day.
    // `flatMap` builds a new array, so the payments in the records keep their order.
    const receipts = all
      .flatMap(({ payments }) => payments)
      .sort((a, b) => a.date.localeCompare(b.date))
      .map(({ receipt_no, date, mode, amount }) => ({
        receipt_number: receipt_no,
        date: longDay(date),
        payment_mode: mode,
        amount: money(amount),
        link: documentLink(`Receipt ${receipt_no}`),
      }));
    // Fees of the chosen class are listed in full, and those of other classes only by due date. A
    // precision of 0 becomes undefined, which leaves the key out of the JSON. Hilltop gets its
    // receipts as an object with the keys "1", "2" and so on, other schools as a list.
    return c.json({
      payment_order: paymentOrderOf(school),
      blocked,
      fees: {
        id: student.id,
        currency_type: school.currency,
        precision: precisionOf(school) || undefined,
        fees_details: listFor(
          school,
          open
            .filter(({ batch }) => batch.id === batchId)
            .map((fee) => ({
              name: fee.name,
              title: `${fee.name} (${fee.batch.full_name})`,
              due_date: longDay(fee.due_date),
              amount_to_pay: money(dueOf(fee)),
              finance_type: fee.finance_type,
              finance_id: fee.id,
              payee_type: 'Student',
              category_id: fee.batch.id,
            })),
        ),
        batch_details: {
          // This id is a text, the ids in `student_batches` are numbers.
          current_batch_id: String(student.batch.id),
          current_batch: student.batch.full_name,
          student_batches: batches.map(({ id, full_name }) => ({ id, full_name })),
        },
        online_payment_details: {
          ...payment,
          payment_url: `/local/payments/${school.client_id}?kind=all`,
        },
        payment_receipts:
          school.client_id === 'hilltop'
            ? Object.fromEntries(receipts.map((receipt, index) => [index + 1, receipt]))
            : listFor(school, receipts),
        fee_details_except_selected_batch: {
          fees_details: open
            .filter(({ batch }) => batch.id !== batchId)
            .map(({ due_date }) => ({ due_date: longDay(due_date) })),
        },
      },
    });
  });

  members.post('/api/finance_transactions/get_payment_data', families, async (c) => {
    const { school, open } = feesFor(c);
    const { transactions } = await c.req.json<{
      transactions: Record<string, { finance_id: number; amount: number }>;
    }>();
    // Only the values count, not the keys they are sent under. The fee is looked up among the open
    // ones, so a paid or unknown id gives undefined despite the `!`.
    const orders = Object.values(transactions).map(({ finance_id, amount }) => ({
      fee: open.find(({ id }) => id === finance_id)!,
      amount,
    }));
    // One fee that can't be found refuses the whole selection, and no order is stored.
    if (orders.some(({ fee }) => !fee))
      return c.json({ error: 'One of these fees is paid already.' }, 422);
    // The special characters test whether the app encodes the token in the address.
    const payment_token = `${randomUUID()}+/=`;
    // The order has to be stored before the reply, because the token is all that the app receives.
    ordersOf(school).set(payment_token, orders);
    return c.json({ payment_token });
  });

  members.get('/api/finance_transactions/get_transaction_details', families, (c) => {
    const { money, all } = feesFor(c);
    const feeId = c.req.query('fee_id');
    // Takes the fee with the given id, or without an id the last fee in the list that has a
    // payment. Fees without payments are passed over, so asking for one gives `status: false`.
    const fee = all.findLast(({ id, payments }) => payments.length && (!feeId || id === +feeId));
    if (!fee) return c.json({ status: false });
    // The search accepts only fees with payments, so there is a last one, and its amount is
    // reported, not the sum of all payments.
    const { receipt_no, amount } = fee.payments.at(-1)!;
    return c.json({
      status: true,
      transaction_details: {
        transaction_status: 'success',
        student_name: fee.student.full_name,
        student_id: fee.student.id,
        fee_name: fee.name,
        collection_type: fee.finance_type,
        transaction_id: receipt_no,
        amount: money(amount),
      },
    });
  });
};
