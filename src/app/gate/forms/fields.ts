import { Id } from '../../core/models/model';
import { GateKind } from '../gate';
import { Fault, Limits, Row, rowKind } from './rows';

/** The school's description of a field in a form. */
export interface GateFormField extends Limits {
  type: string;
  /** A text from the school. Fields that the app adds have a text key. */
  label?: string;
  placeholder?: string;
  optional?: boolean | null;
  options?: string[] | Record<string, string> | null;
  otp_setting_enabled?: unknown;
  gate_keeping_addl_field_id?: Id;
}

export type GateFormSchema = Record<string, GateFormField | { items?: GateFormField[] | null }>;

/** Students and employees have entries and passes. Parents and visitors have visits. */
export type EntryType = 'student' | 'employee' | 'parent' | 'visitor';
/** The first tab starts with the class or department of the person, the second tab with their name or card. */
export type Tab = 'firstTab' | 'secondTab';

/** A field of a form. `key` is its name in the request. */
export interface Field extends GateFormField {
  key: string;
  /** The school has added this field. Requests contain such fields in the list `additional_details`. */
  isAdditional?: boolean;
  /** Only the page uses this field. It is never sent. */
  isPageOnly?: boolean;
}

export type Values = Record<string, unknown>;

export const isVisit = (type: EntryType) => type === 'parent' || type === 'visitor';

/** All fields of a tab in their order: the fields from the school, and those that the app adds to find the person. */
export function fieldsOf(
  kind: GateKind,
  type: EntryType,
  tab: Tab,
  schema: GateFormSchema,
): Field[] {
  const schoolFields = Object.entries(schema).flatMap(([key, field]): Field[] => {
    // For this field, the label from the school is a technical name.
    const label = key === 'visitee_id' && { label: 'add_visitor.person_to_visit' };
    if (key !== 'additional_details') return [{ ...(field as GateFormField), ...label, key }];
    return ((field as { items?: GateFormField[] | null } | null)?.items ?? []).map((item) => ({
      ...item,
      key: String(item.gate_keeping_addl_field_id),
      isAdditional: true,
    }));
  });
  const addedField = (
    key: string,
    fieldType: string,
    label: string,
    overrides?: Partial<Field>,
  ): Field => ({
    key,
    type: fieldType,
    label,
    optional: false,
    isPageOnly: true,
    ...overrides,
  });
  const group = addedField(
    'batch',
    'select',
    type === 'employee' ? 'gate_management.department' : 'gate_management.batch',
  );
  const student = schema['student_id'] as GateFormField | undefined;
  const name = addedField(
    'name',
    'text_suggestion',
    isVisit(type) ? 'user_visit.student_name' : 'user_entry.name',
    {
      placeholder: tab === 'firstTab' ? 'add_visitor.type_search' : 'user_entry.type_scan',
      needsAccount: !isVisit(type) || (!!student && isRequired(student, type)),
    },
  );
  const personFields = tab === 'firstTab' ? [group, name] : [name, group];
  if (type === 'parent')
    personFields.push(addedField('parent', 'select', 'user_visit.parent_name'));
  if (kind !== 'gatePass') return [...personFields, ...schoolFields];

  const insertAt = schoolFields.findIndex(({ key }) => key === 'two_way') + 1;
  const permission = {
    optional: true,
    placeholder: 'add_visitor.type_search',
    needsAccount: true,
  };
  return [
    ...schoolFields.slice(0, insertAt),
    ...personFields,
    addedField('permitted_by_id', 'integer', 'gate_pass.permission_by', {
      optional: true,
      isPageOnly: false,
    }),
    ...schoolFields.slice(insertAt),
    addedField('permission_by', 'text_suggestion', 'gate_pass.permission_by', permission),
  ];
}

/** Chooses the row for a field. For some fields, only the key matters, because their types differ between schools. */
export function rowOf({ key, type, options }: Field, entryType: EntryType): Row {
  const hidden = type === 'text' || type === 'text_suggestion' ? 'hiddenText' : 'hidden';
  const isForVisit = isVisit(entryType);
  const filledByApp = isForVisit
    ? ['student_id', 'guardian_id', 'mobile_verified', entryType === 'parent' && 'visitor_name']
    : ['user_id', 'permitted_by_id'];
  if (filledByApp.includes(key)) return hidden;
  if (isForVisit) {
    if (key === 'visitee_id') return 'visitee';
    if (key === 'additional_visitors') return 'visitors';
    if (key === 'parent') return entryType === 'parent' ? 'parent' : hidden;
  }
  switch (type) {
    case 'text_suggestion':
      return ({ name: 'person', permission_by: 'permission' } as const)[key] ?? hidden;
    case 'select':
      return key === 'batch' ? 'group' : 'select';
    case 'check_box':
      return optionsOf({ options }).length ? 'checks' : 'check';
    case 'integer':
      return isForVisit && key === 'visitor_contact_no' ? 'contact' : 'number';
    case 'text':
      return 'text';
    case 'text_area':
      return 'area';
    case 'date_time':
      return 'time';
    case 'file':
      return isForVisit ? 'photo' : hidden;
    default:
      return hidden;
  }
}

export const optionsOf = ({ options }: Pick<GateFormField, 'options'>): string[] =>
  Object.values(options ?? []);

/** If the school has not set `optional`, more fields are required for entries and passes than for visits. */
function isRequired({ optional, type, options }: GateFormField, entryType: EntryType): boolean {
  if (optional !== undefined && optional !== null) return optional !== true;
  if (type === 'check_box' && optionsOf({ options }).length) return false;
  return !isVisit(entryType) || ['text', 'text_area', 'check_box'].includes(type);
}

export const faultOf = (field: Field, value: unknown, type: EntryType): Fault | undefined =>
  rowKind(rowOf(field, type)).fault(value, isRequired(field, type), field);

/** The values of a form as the server expects them. */
export function bodyOf(fields: Field[], values: Values): Values {
  const sentFields = fields.filter(({ isPageOnly }) => !isPageOnly);
  const body = Object.fromEntries(
    sentFields.filter(({ isAdditional }) => !isAdditional).map(({ key }) => [key, values[key]]),
  );
  const additional = sentFields
    .filter(({ isAdditional }) => isAdditional)
    .sort((a, b) => Number(a.key) - Number(b.key))
    .map(({ key }) => ({ gate_keeping_addl_field_id: key, value: values[key] }));
  return additional.length ? { ...body, additional_details: additional } : body;
}
