import { AttachmentFile } from '../../core/files/attachment-file';
import { Id } from '../../core/models/model';
import { Texts } from '../../core/texts/texts.service';
import { withLatinDigits } from '../../core/texts/digits';
import { GatePersonData, hasAccount, PersonChoice } from '../people/people';

/** The text key of an error message, and the values for its placeholders. */
export interface Fault {
  text: string;
  minLength?: number;
  maxLength?: number;
}

/** The rules for the value of a field. */
export interface Limits {
  /** The length in characters. It only applies to required texts. */
  min?: number | null;
  max?: number | null;
  /** People without a user account are not valid. */
  needsAccount?: boolean;
}

interface KindOfRow {
  /** `time` is the current time. */
  initialValue(time: string): unknown;
  /** Returns the error of a value. An empty value is an error only if the field is required. */
  fault(value: unknown, isRequired: boolean, limits: Limits): Fault | undefined;
  /** Converts the value for the request. Without this method, the value is sent unchanged. */
  toRequest?(value: unknown): unknown;
}

const BLANK = { text: 'user_entry.errors.presence' };
const UNSELECTED = { text: 'assignments.errors.select' };
const NO_ACCOUNT = { text: 'user_entry.errors.no_account' };
const UPLOAD_FAILED = { text: 'user_visit.photo_failed' };
export const NOT_DIGITS = { text: 'user_entry.errors.digits' };

const noValue = () => null;
const emptyText = () => '';
const noPerson = (): PersonChoice => ({ text: '' });

/** The types of rows on the screen, with the initial value, the validation and the value for the request. */
export const ROWS = {
  person: { initialValue: noPerson, fault: personFault },
  permission: { initialValue: noPerson, fault: personFault },
  group: { initialValue: noValue, fault: blankFault },
  parent: { initialValue: noValue, fault: blankFault },
  select: { initialValue: noValue, fault: blankFault },
  check: { initialValue: () => false, fault: unselectedFault },
  checks: { initialValue: () => [], fault: blankFault },
  number: { initialValue: noValue, fault: numberFault, toRequest: integerOf },
  contact: { initialValue: noValue, fault: numberFault, toRequest: integerOf },
  text: { initialValue: emptyText, fault: requiredTextFault },
  area: { initialValue: emptyText, fault: requiredTextFault },
  time: { initialValue: (time) => time, fault: unselectedFault },
  photo: { initialValue: noValue, fault: photoFault, toRequest: recordOfPhoto },
  visitee: { initialValue: noValue, fault: unselectedFault, toRequest: idOf },
  visitors: { initialValue: noValue, fault: blankFault },
  /** The field is not on the screen: the app fills it in, or does not know its type. */
  hidden: { initialValue: noValue, fault: () => undefined },
  hiddenText: { initialValue: emptyText, fault: () => undefined },
} satisfies Record<string, KindOfRow>;

export type Row = keyof typeof ROWS;
export const rowKind = (row: Row): KindOfRow => ROWS[row];

function blankFault(value: unknown, isRequired: boolean): Fault | undefined {
  const isBlank = value == null || value === '' || (value as unknown[]).length === 0;
  return isRequired && isBlank ? BLANK : undefined;
}

function unselectedFault(value: unknown, isRequired: boolean): Fault | undefined {
  return isRequired && !value ? UNSELECTED : undefined;
}

function personFault(
  { person, text }: PersonChoice,
  isRequired: boolean,
  { needsAccount }: Limits,
) {
  if (person) return needsAccount && !hasAccount(person) ? NO_ACCOUNT : undefined;
  // A text without a chosen person looks like a person on the screen, so it is always an error.
  return text.trim() ? UNSELECTED : isRequired ? BLANK : undefined;
}

function numberFault(value: unknown, isRequired: boolean): Fault | undefined {
  const digits = digitsOf(value);
  if (digits && !/^\d+$/.test(digits)) return NOT_DIGITS;
  return isRequired && !digits ? BLANK : undefined;
}

function requiredTextFault(text: string, isRequired: boolean, limits: Limits): Fault | undefined {
  return isRequired ? textFault(text, limits) : undefined;
}

export function textFault(text: string, { min, max }: Limits = {}): Fault | undefined {
  if (!text.trim()) return BLANK;
  if (min && text.length < min) return { text: 'user_entry.errors.min_length', minLength: min };
  if (max && text.length > max) return { text: 'user_entry.errors.max_length', maxLength: max };
  return undefined;
}

function photoFault(photo: AttachmentFile | null, isRequired: boolean): Fault | undefined {
  return photo?.isCanceled() ? UPLOAD_FAILED : blankFault(photo, isRequired);
}

function idOf(person: GatePersonData | null): Id | null {
  return person?.id ?? null;
}

function recordOfPhoto(photo: AttachmentFile | null): object | null {
  return photo && { id: photo.id, ...photo.record, attachment_size: '' };
}

export const digitsOf = (value: unknown): string =>
  withLatinDigits(typeof value === 'string' ? value : '').trim();

/** Converts digits to a number, except if this would change them: phone numbers may be long or start with 0. */
export function integerOf(value: unknown): number | string | null {
  const digits = digitsOf(value);
  if (!digits) return null;
  return /^0\d/.test(digits) || digits.length > 15 ? digits : Number(digits);
}

/** Returns the error message for a field. `label` is a text or a text key. */
export const messageFor = (
  texts: Texts,
  fault: Fault | undefined,
  label = '',
): string | undefined => fault && texts.get(fault.text, { ...fault, field: texts.get(label) });
