import { Id } from '../../core/models/model';
import { withLatinDigits } from '../../core/texts/digits';
import { GateKind } from '../gate';
import { PersonChoice } from '../people/people';

/** A field as the school's form describes it. */
export interface GateFormField {
  type: string;
  /** The school's own words; our fields have a key there. */
  label?: string;
  placeholder?: string;
  optional?: boolean | null;
  /** Characters, of texts that must be filled in. */
  min?: number | null;
  max?: number | null;
  options?: string[] | Record<string, string> | null;
  otp_setting_enabled?: unknown;
  gate_keeping_addl_field_id?: Id;
}

export type GateFormSchema = Record<string, GateFormField | { items?: GateFormField[] | null }>;

/** Whom a record is about: who comes or goes, or who visits a student. */
export type EntryType = 'student' | 'employee' | 'parent' | 'visitor';
/** The first tab starts with the group of a person, the second with his name or card. */
export type Tab = 'firstTab' | 'secondTab';

/** A field of a form, with the name under which it is sent. */
export interface Field extends GateFormField {
  key: string;
  /** One that the school has added: these are sent in a list of their own. */
  isAdditional?: boolean;
  /** Serves the page alone, and is never sent. */
  isPageOnly?: boolean;
}

export type Values = Record<string, unknown>;

const isVisit = (type: EntryType) => type === 'parent' || type === 'visitor';

/** All fields of a tab in their order: the school's, and ours that find the person. */
export function fieldsOf(
  kind: GateKind,
  type: EntryType,
  tab: Tab,
  schema: GateFormSchema,
): Field[] {
  const schools = Object.entries(schema).flatMap(([key, field]): Field[] => {
    if (key !== 'additional_details') return [{ ...(field as GateFormField), key }];
    return ((field as { items?: GateFormField[] | null }).items ?? []).map((item) => ({
      ...item,
      key: String(item.gate_keeping_addl_field_id),
      isAdditional: true,
    }));
  });
  const ours = (key: string, fieldType: string, label: string, rest?: Partial<Field>): Field => ({
    key,
    type: fieldType,
    label,
    optional: false,
    isPageOnly: true,
    ...rest,
  });
  const group = ours(
    'batch',
    'select',
    type === 'employee' ? 'gate_management.department' : 'gate_management.batch',
  );
  const name = ours(
    'name',
    'text_suggestion',
    isVisit(type) ? 'user_visit.student_name' : 'user_entry.name',
    { placeholder: tab === 'firstTab' ? 'add_visitor.type_search' : 'user_entry.type_scan' },
  );
  const person = tab === 'firstTab' ? [group, name] : [name, group];
  if (type === 'parent') person.push(ours('parent', 'select', 'user_visit.parent_name'));
  if (kind !== 'gatePass') return [...person, ...schools];

  const place = schools.findIndex(({ key }) => key === 'two_way') + 1;
  const permission = { optional: true, placeholder: 'add_visitor.type_search' };
  return [
    ...schools.slice(0, place),
    ...person,
    ours('permitted_by_id', 'integer', 'gate_pass.permission_by', {
      optional: true,
      isPageOnly: false,
    }),
    ...schools.slice(place),
    ours('permission_by', 'text_suggestion', 'gate_pass.permission_by', permission),
  ];
}

/** How a field looks on the screen. */
export type Row =
  | 'person'
  | 'permission'
  | 'group'
  | 'parent'
  | 'select'
  | 'check'
  | 'checks'
  | 'number'
  | 'contact'
  | 'text'
  | 'area'
  | 'time'
  | 'photo'
  | 'visitee'
  | 'visitors';

/** Some fields have no row: those that the form fills by itself, and kinds that it does not know. */
export function rowOf(field: Field, type: EntryType): Row | undefined {
  const { key } = field;
  const filled = isVisit(type)
    ? ['student_id', 'guardian_id', 'mobile_verified', type === 'parent' && 'visitor_name']
    : ['user_id', 'permitted_by_id'];
  if (filled.includes(key)) return undefined;
  if (isVisit(type)) {
    if (key === 'visitee_id') return 'visitee';
    if (key === 'additional_visitors') return 'visitors';
    if (key === 'parent') return type === 'parent' ? 'parent' : undefined;
  }
  switch (field.type) {
    case 'text_suggestion':
      return ({ name: 'person', permission_by: 'permission' } as const)[key];
    case 'select':
      return key === 'batch' ? 'group' : 'select';
    case 'check_box':
      return optionsOf(field).length ? 'checks' : 'check';
    case 'integer':
      return isVisit(type) && key === 'visitor_contact_no' ? 'contact' : 'number';
    case 'text':
      return 'text';
    case 'text_area':
      return 'area';
    case 'date_time':
      return 'time';
    case 'file':
      return isVisit(type) ? 'photo' : undefined;
    default:
      return undefined;
  }
}

export const optionsOf = ({ options }: GateFormField): string[] => Object.values(options ?? []);

/** What a field holds before anybody has touched it. `time` is now. */
export function startOf(field: Field, time: string): unknown {
  switch (field.type) {
    case 'text_suggestion':
      return { text: '' } satisfies PersonChoice;
    case 'text':
    case 'text_area':
      return '';
    case 'check_box':
      return optionsOf(field).length ? [] : false;
    case 'date_time':
      return time;
    default:
      return null;
  }
}

/** Whether a field may stay empty. Forms for visits ask for less where the school says nothing. */
function isRequired({ optional, type }: Field, row: Row, entryType: EntryType): boolean {
  if (optional !== undefined && optional !== null) return optional !== true;
  if (row === 'checks') return false;
  return !isVisit(entryType) || ['text', 'text_area', 'check_box'].includes(type);
}

/** Key of a text that says what is wrong, and what the text needs beside the field's name. */
export interface Fault {
  text: string;
  minLength?: number;
  maxLength?: number;
}

const BLANK = { text: 'user_entry.errors.presence' };
const UNSELECTED = { text: 'assignments.errors.select' };
export const NOT_DIGITS = { text: 'user_entry.errors.digits' };

export function faultOf(
  field: Field,
  row: Row,
  value: unknown,
  type: EntryType,
): Fault | undefined {
  const needed = isRequired(field, row, type);
  switch (row) {
    case 'person':
    case 'permission': {
      const { person, text } = value as PersonChoice;
      if (person) return undefined;
      // Words that name nobody look like a person on the screen.
      return text.trim() ? UNSELECTED : needed ? BLANK : undefined;
    }
    case 'number':
    case 'contact': {
      const digits = digitsOf(value);
      if (digits && !/^\d+$/.test(digits)) return NOT_DIGITS;
      return needed && !digits ? BLANK : undefined;
    }
    case 'text':
    case 'area':
      return needed ? textFault(value as string, field) : undefined;
    case 'check':
    case 'time':
    case 'visitee':
      return needed && !value ? UNSELECTED : undefined;
    default:
      return needed && (value == null || value === '' || (value as string[]).length === 0)
        ? BLANK
        : undefined;
  }
}

export function textFault(
  text: string,
  { min, max }: Pick<GateFormField, 'min' | 'max'>,
): Fault | undefined {
  if (!text.trim()) return BLANK;
  if (min && text.length < min) return { text: 'user_entry.errors.min_length', minLength: min };
  if (max && text.length > max) return { text: 'user_entry.errors.max_length', maxLength: max };
  return undefined;
}

export const digitsOf = (value: unknown): string =>
  withLatinDigits(typeof value === 'string' ? value : '').trim();

/** A number, unless that would change it: telephone and card numbers may be long, or begin with 0. */
export function integerOf(value: unknown): number | string | null {
  const digits = digitsOf(value);
  if (!digits) return null;
  return /^0\d/.test(digits) || digits.length > 15 ? digits : Number(digits);
}

/** What is sent of a filled form. */
export function bodyOf(fields: Field[], values: Values): Values {
  const sent = fields.filter(({ isPageOnly }) => !isPageOnly);
  const body = Object.fromEntries(
    sent.filter(({ isAdditional }) => !isAdditional).map(({ key }) => [key, values[key]]),
  );
  const additional = sent
    .filter(({ isAdditional }) => isAdditional)
    .sort((one, other) => Number(one.key) - Number(other.key))
    .map(({ key }) => ({ gate_keeping_addl_field_id: key, value: values[key] }));
  return additional.length ? { ...body, additional_details: additional } : body;
}
