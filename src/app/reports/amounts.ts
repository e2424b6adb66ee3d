import { inject } from '@angular/core';
import { Id } from '../core/models/model';
import { SchoolService } from '../core/school/school.service';

/** Writes amounts as they came, behind the school's currency; a dash for what is not known. */
export function moneyWriter(): (amount?: Id) => string {
  const currency = inject(SchoolService).getSchool('currency');
  const before = currency ? `${currency}\u00a0` : '';
  return (amount) => (amount == null ? '–' : before + String(amount));
}

/** Amounts are numbers or texts; what is no number, "1,500.00", stays as it came, and a missing one is a dash. */
export function withCents(amount?: Id | null): string {
  if (amount == null) return '–';
  const number = amount === '' ? NaN : Number(amount);
  return isNaN(number) ? String(amount) : number.toFixed(2);
}

/** To the cent; nothing where one of them is no number. */
export function difference(income?: Id, expense?: Id): number | undefined {
  const cents = Math.round((Number(income) - Number(expense)) * 100);
  return isNaN(cents) ? undefined : cents / 100;
}
