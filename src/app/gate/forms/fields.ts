import { Id } from '../../core/models/model';
import { GateKind } from '../gate';
import { Fault, Limits, Row, rowKind } from './rows';

/** A field as the school's form describes it. */
export interface GateFormField extends Limits {
  type: string;
  /** The school's own words; our fields have a key there. */
  label?: string;
  placeholder?: string;
  optional?: boolean | null;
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

export const isVisit = (type: EntryType) => type === 'parent' || type === 'visitor';

/** All fields of a tab in their order: the school's, and ours that find the person. */
export function fieldsOf(
  kind: GateKind,
  type: EntryType,
  tab: Tab,
  schema: GateFormSchema,
): Field[] {
  const schools = Object.entries(schema).flatMap(([key, field]): Field[] => {
    // Schools call it as their own tables do.
    const label = key === 'visitee_id' && { label: 'add_visitor.person_to_visit' };
    if (key !== 'additional_details') return [{ ...(field as GateFormField), ...label, key }];
    return ((field as { items?: GateFormField[] | null } | null)?.items ?? []).map((item) => ({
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
  const student = schema['student_id'] as GateFormField | undefined;
  const name = ours(
    'name',
    'text_suggestion',
    isVisit(type) ? 'user_visit.student_name' : 'user_entry.name',
    {
      placeholder: tab === 'firstTab' ? 'add_visitor.type_search' : 'user_entry.type_scan',
      needsAccount: !isVisit(type) || (!!student && isNeeded(student, type)),
    },
  );
  const person = tab === 'firstTab' ? [group, name] : [name, group];
  if (type === 'parent') person.push(ours('parent', 'select', 'user_visit.parent_name'));
  if (kind !== 'gatePass') return [...person, ...schools];

  const place = schools.findIndex(({ key }) => key === 'two_way') + 1;
  const permission = {
    optional: true,
    placeholder: 'add_visitor.type_search',
    needsAccount: true,
  };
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

/** How a field looks, whatever the school calls its kind where its name says enough. */
export function rowOf({ key, type, options }: Field, entryType: EntryType): Row {
  const unseen = type === 'text' || type === 'text_suggestion' ? 'unseenText' : 'unseen';
  const isVisitor = isVisit(entryType);
  const filled = isVisitor
    ? ['student_id', 'guardian_id', 'mobile_verified', entryType === 'parent' && 'visitor_name']
    : ['user_id', 'permitted_by_id'];
  if (filled.includes(key)) return unseen;
  if (isVisitor) {
    if (key === 'visitee_id') return 'visitee';
    if (key === 'additional_visitors') return 'visitors';
    if (key === 'parent') return entryType === 'parent' ? 'parent' : unseen;
  }
  switch (type) {
    case 'text_suggestion':
      return ({ name: 'person', permission_by: 'permission' } as const)[key] ?? unseen;
    case 'select':
      return key === 'batch' ? 'group' : 'select';
    case 'check_box':
      return optionsOf({ options }).length ? 'checks' : 'check';
    case 'integer':
      return isVisitor && key === 'visitor_contact_no' ? 'contact' : 'number';
    case 'text':
      return 'text';
    case 'text_area':
      return 'area';
    case 'date_time':
      return 'time';
    case 'file':
      return isVisitor ? 'photo' : unseen;
    default:
      return unseen;
  }
}

export const optionsOf = ({ options }: Pick<GateFormField, 'options'>): string[] =>
  Object.values(options ?? []);

/** Whether a field may not stay empty. Forms for visits ask for less where the school says nothing. */
function isNeeded({ optional, type, options }: GateFormField, entryType: EntryType): boolean {
  if (optional !== undefined && optional !== null) return optional !== true;
  if (type === 'check_box' && optionsOf({ options }).length) return false;
  return !isVisit(entryType) || ['text', 'text_area', 'check_box'].includes(type);
}

export const faultOf = (field: Field, value: unknown, type: EntryType): Fault | undefined =>
  rowKind(rowOf(field, type)).fault(value, isNeeded(field, type), field);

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
