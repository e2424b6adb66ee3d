import { AttachmentFile } from '../../core/files/attachment-file';
import { Id } from '../../core/models/model';
import { Texts } from '../../core/texts/texts.service';
import { withLatinDigits } from '../../core/texts/digits';
import { GatePersonData, hasAccount, PersonChoice } from '../people/people';

/** Key of a text that says what is wrong, and what the text needs beside the field's name. */
export interface Fault {
  text: string;
  minLength?: number;
  maxLength?: number;
}

/** What a field asks for, beside that it may not stay empty. */
export interface Limits {
  /** Characters, of texts that must be filled in. */
  min?: number | null;
  max?: number | null;
  /** Nobody counts as chosen whom records can't name. */
  needsAccount?: boolean;
}

interface KindOfRow {
  /** What it holds before anybody has touched it. `time` is now. */
  start(time: string): unknown;
  /** What is wrong with it; where it is `needed`, it may not stay empty. */
  fault(value: unknown, needed: boolean, limits: Limits): Fault | undefined;
  /** What is sent, where that is not the value itself. */
  sent?(value: unknown): unknown;
}

const BLANK = { text: 'user_entry.errors.presence' };
const UNSELECTED = { text: 'assignments.errors.select' };
const NO_ACCOUNT = { text: 'user_entry.errors.no_account' };
const NOT_SENT = { text: 'user_visit.photo_failed' };
export const NOT_DIGITS = { text: 'user_entry.errors.digits' };

const nothing = () => null;
const noText = () => '';
const nobody = (): PersonChoice => ({ text: '' });

/** How fields look on the screen, and all that depends on it. */
export const ROWS = {
  person: { start: nobody, fault: personFault },
  permission: { start: nobody, fault: personFault },
  group: { start: nothing, fault: blank },
  parent: { start: nothing, fault: blank },
  select: { start: nothing, fault: blank },
  check: { start: () => false, fault: unselected },
  checks: { start: () => [], fault: blank },
  number: { start: nothing, fault: numberFault, sent: integerOf },
  contact: { start: nothing, fault: numberFault, sent: integerOf },
  text: { start: noText, fault: neededTextFault },
  area: { start: noText, fault: neededTextFault },
  time: { start: (time) => time, fault: unselected },
  photo: { start: nothing, fault: photoFault, sent: recordOfPhoto },
  visitee: { start: nothing, fault: unselected, sent: idOf },
  visitors: { start: nothing, fault: blank },
  /** Has no row: the form fills it by itself, or does not know its kind. */
  unseen: { start: nothing, fault: () => undefined },
  unseenText: { start: noText, fault: () => undefined },
} satisfies Record<string, KindOfRow>;

export type Row = keyof typeof ROWS;
export const rowKind = (row: Row): KindOfRow => ROWS[row];

function blank(value: unknown, needed: boolean): Fault | undefined {
  const isBlank = value == null || value === '' || (value as unknown[]).length === 0;
  return needed && isBlank ? BLANK : undefined;
}

function unselected(value: unknown, needed: boolean): Fault | undefined {
  return needed && !value ? UNSELECTED : undefined;
}

function personFault({ person, text }: PersonChoice, needed: boolean, { needsAccount }: Limits) {
  if (person) return needsAccount && !hasAccount(person) ? NO_ACCOUNT : undefined;
  // Words that name nobody look like a person on the screen.
  return text.trim() ? UNSELECTED : needed ? BLANK : undefined;
}

function numberFault(value: unknown, needed: boolean): Fault | undefined {
  const digits = digitsOf(value);
  if (digits && !/^\d+$/.test(digits)) return NOT_DIGITS;
  return needed && !digits ? BLANK : undefined;
}

function neededTextFault(text: string, needed: boolean, limits: Limits): Fault | undefined {
  return needed ? textFault(text, limits) : undefined;
}

export function textFault(text: string, { min, max }: Limits = {}): Fault | undefined {
  if (!text.trim()) return BLANK;
  if (min && text.length < min) return { text: 'user_entry.errors.min_length', minLength: min };
  if (max && text.length > max) return { text: 'user_entry.errors.max_length', maxLength: max };
  return undefined;
}

function photoFault(photo: AttachmentFile | null, needed: boolean): Fault | undefined {
  return photo?.isCanceled() ? NOT_SENT : blank(photo, needed);
}

function idOf(person: GatePersonData | null): Id | null {
  return person?.id ?? null;
}

function recordOfPhoto(photo: AttachmentFile | null): object | null {
  return photo && { id: photo.id, ...photo.record, attachment_size: '' };
}

export const digitsOf = (value: unknown): string =>
  withLatinDigits(typeof value === 'string' ? value : '').trim();

/** A number, unless that would change it: telephone and card numbers may be long, or begin with 0. */
export function integerOf(value: unknown): number | string | null {
  const digits = digitsOf(value);
  if (!digits) return null;
  return /^0\d/.test(digits) || digits.length > 15 ? digits : Number(digits);
}

/** Says what is wrong with a field. Its label is a text, or its key. */
export const wordsFor = (texts: Texts, fault: Fault | undefined, label = ''): string | undefined =>
  fault && texts.get(fault.text, { ...fault, field: texts.get(label) });
