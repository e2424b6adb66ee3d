import { inject } from '@angular/core';
import { Id } from '../core/models/model';
import { SchoolService } from '../core/school/school.service';

/** Returns a function that writes an amount with the school's currency. Unknown amounts become a dash. */
export function moneyWriter(): (amount?: Id) => string {
  const currency = inject(SchoolService).getSchool('currency');
  const prefix = currency ? `${currency}\u00a0` : '';
  return (amount) => (amount == null ? '–' : prefix + String(amount));
}

/** Texts that `Number` can't read, such as "1,500.00", stay the same. Missing amounts become a dash. */
export function withCents(amount?: Id | null): string {
  if (amount == null) return '–';
  const number = amount === '' ? NaN : Number(amount);
  return isNaN(number) ? String(amount) : number.toFixed(2);
}

/** Rounded to cents. Undefined if one of the amounts is not a number. */
export function difference(income?: Id, expense?: Id): number | undefined {
  const cents = Math.round((Number(income) - Number(expense)) * 100);
  return isNaN(cents) ? undefined : cents / 100;
}
