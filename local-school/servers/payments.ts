/*
 * Shows what is to be paid and books it when the user presses a button. The address alone says
 * what that is, either a single fee in `data` or a token in `details` for several fees stored in
 * `ordersOf`. Showing and paying both resolve the address with `find`, because the form posts back
 * to the same address, query included. Payments are booked through `pay`, at once or a minute
 * later.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import { dueOf, feesOf, pay, type Fee } from '../records/fees.ts';
import { perSchool, type School } from '../records/schools.ts';

/** A fee that the user is about to pay. */
export interface Order {
  fee: Fee;
  amount: number;
}

/** Payments of several fees at once, by the token that the app has received for them. */
export const ordersOf = perSchool(() => new Map<string, Order[]>());

/** The address for paying a single fee. Its parameter `data` is a query, too, in which the app can change the amount. */
export function paymentUrl({ client_id }: School, { id }: Fee, amount: string): string {
  // The inner query is encoded a second time, so that its `&` and `=` do not split the outer one.
  // Fee 5 with "20.50" is first written as `fee%5Bid%5D=5&fee%5Bamount%5D=20.50&app=mobile`.
  const data = new URLSearchParams({ 'fee[id]': String(id), 'fee[amount]': amount, app: 'mobile' });
  return `/local/payments/${client_id}?data=${encodeURIComponent(data.toString())}`;
}

const MINUTE = 60_000;

/** The school's payment page. It opens in the phone's browser, which sends no token. */
export function paymentPage(schools: School[]): Hono {
  // Returns the school and its orders, or undefined if the school, or both the fee and the token,
  // are unknown. Amounts are taken as they come; they are checked only on paying.
  const find = (identity: string, address: string) => {
    const query = new URL(address).searchParams;
    const school = schools.find(({ client_id }) => client_id === identity);
    if (!school) return undefined;
    const data = new URLSearchParams(query.get('data') ?? '');
    const fee = feesOf(school).find(({ id }) => id === Number(data.get('fee[id]')));
    // A fee in `data` wins over a token in `details`.
    const orders = fee
      ? [{ fee, amount: Number(data.get('fee[amount]')) }]
      : ordersOf(school).get(query.get('details') ?? '');
    return orders && { school, orders };
  };
  // Hono's `html` escapes plain texts but inserts the results of other `html` templates as they
  // are, so both kinds of content can be passed.
  const page = (content: unknown) =>
    html`<!doctype html>
      <meta name="viewport" content="width=device-width" />
      <title>Payment</title>
      <style>
        body {
          font: 1.1rem system-ui;
          margin: 2rem;
        }
        button {
          display: block;
          width: 100%;
          margin-block: 1rem;
          padding: 1rem;
          font: inherit;
        }
      </style>
      ${content}`;

  const server = new Hono();
  server.get('/:school', (c) => {
    const found = find(c.req.param('school'), c.req.url);
    if (!found) return c.html(page('There is nothing to pay here.'), 404);
    // The page names the student of the first order, so a stored list of orders must not be empty.
    const { school, orders } = found;
    const total = orders.reduce((sum, { amount }) => sum + amount, 0);
    return c.html(
      page(
        html`<h1>${school.title}</h1>
          <p>For ${orders[0].fee.student.full_name}</p>
          <ul>
            ${orders.map(
              ({ fee, amount }) =>
                html`<li>${fee.name}: ${school.currency} ${amount.toFixed(2)}</li>`,
            )}
          </ul>
          <p>
            <b>Total: ${school.currency} ${total.toFixed(2)}</b>
          </p>
          <form method="post">
            <button name="answer" value="pay">Pay</button>
            <button name="answer" value="late">Pay, and the school hears of it in a minute</button>
            <button name="answer" value="decline">Decline</button>
          </form>`,
      ),
    );
  });
  server.post('/:school', async (c) => {
    const found = find(c.req.param('school'), c.req.url);
    const { answer } = await c.req.parseBody();
    if (!found || answer === 'decline') return c.html(page('Nothing was paid.'));
    const { school, orders } = found;
    // All orders are checked before the first is booked, so one wrong amount stops the whole
    // payment. The negated form also catches NaN: with 100 due, 100 passes, while 0, 101 and an
    // unreadable amount are refused.
    if (orders.some(({ fee, amount }) => !(amount > 0 && amount <= dueOf(fee))))
      return c.html(page('This is more than is due. Nothing was paid.'), 422);
    const savePayments = () => orders.forEach(({ fee, amount }) => pay(school, fee, amount));
    // The user is thanked at once in both cases. `unref` keeps the timer from holding the process
    // open, so a late payment is lost if the server ends within that minute.
    if (answer === 'late') setTimeout(savePayments, MINUTE).unref();
    else savePayments();
    return c.html(page('Thank you. Please go back to the app.'));
  });
  return server;
}
