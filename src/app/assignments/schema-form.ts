import { dayjs } from '../core/dates/dates';
import { FileLimits } from '../core/files/file.provider';
import { Amount, amountIn } from '../core/texts/amounts';
import { AdditionalDetail } from './records';

/** The server's description of a form field. */
export interface SchemaField {
  type?: string;
  /** The field is required unless this is true, but it only has a star if this is false. */
  optional?: boolean;
  label?: string;
  /** Limits of a number or of the length of a text. For attachments, `max` is their total size in bytes. */
  min?: number | null;
  max?: number | null;
  default?: boolean;
  /** The field is only enabled while its parent is enabled and has the value `parent_condition`. */
  parent?: string | null;
  parent_condition?: unknown;
  /** The choices of the field. For a list, the description of its entries. */
  items?: unknown;
  /** The choices of a "select". */
  options?: string[] | Record<string, string>;
  /** The highest number of attachments. */
  count?: number;
  /** The field is disabled, whatever value its parent has. */
  locked?: boolean;
  /** For a field that the school has added: the index of its text in `additional_details`. */
  detailIndex?: number;
}

/** The fields in the order of the form. Their values are sent under the same names. */
export type FormSchema = Record<string, SchemaField>;
export type Values = Record<string, unknown>;

/** The key of an error message, and the values for its placeholders. */
export type Fault = [key: string, values: Record<string, unknown>];

export interface Choice {
  name: string;
  value: unknown;
}

/** For a "select", the value of a choice is its index. */
export const choicesOf = ({ type, items, options }: SchemaField): Choice[] =>
  type === 'select'
    ? Object.values(options ?? {}).map((name, value) => ({ name, value }))
    : (items as Choice[]);

export const detailsOf = (schema: FormSchema): AdditionalDetail[] =>
  (schema['additional_details']?.items ?? []) as AdditionalDetail[];

/** Adds the school's additional fields after their heading, so that they work like all other fields. */
export const withDetails = (schema: FormSchema): FormSchema =>
  Object.fromEntries(
    Object.entries(schema).flatMap(([name, field]) => [
      [name, field],
      ...(name === 'additional_details' ? detailsOf(schema) : []).map(
        ({ id, type, label, is_mandatory, options }, detailIndex) => [
          `${name}/${id}`,
          {
            type,
            label,
            detailIndex,
            optional: !is_mandatory,
            items: options?.map((option) => ({ name: option, value: option })),
          },
        ],
      ),
    ]),
  ) as FormSchema;

/** The limits for each attached file. */
export function fileLimitsOf({ attachments }: FormSchema): FileLimits | undefined {
  const { mime_types: allowedTypes, max: allowedSize } =
    (attachments?.items as { attachment?: { mime_types?: string[]; max?: number } } | undefined)
      ?.attachment ?? {};
  return allowedTypes && { allowedTypes, allowedSize };
}

export type InputKind =
  | 'text'
  | 'area'
  | 'editor'
  | 'date'
  | 'files'
  | 'students'
  | 'checkbox'
  | 'radios'
  | 'choice'
  | 'number'
  | 'details';

const DETAIL_INPUTS: Record<string, InputKind> = {
  date: 'date',
  select_box: 'choice',
  radio_button: 'radios',
  text_field: 'text',
  text_area: 'area',
};

/** The kind of input for a field. Undefined if the user doesn't fill it in, or if its type is unknown. */
export function inputOf(
  name: string,
  { type, items, detailIndex }: SchemaField,
): InputKind | undefined {
  if (detailIndex !== undefined) return DETAIL_INPUTS[type ?? ''];
  if (name === 'subject_id' || name === 'is_published') return undefined;
  if (name === 'attachments') return 'files';
  if (name === 'student_ids') return 'students';
  if (name === 'additional_details') return 'details';
  if (type === 'text') return name === 'content' ? 'editor' : 'text';
  if (type === 'date_time') return 'date';
  if (type === 'select') return 'choice';
  if (type === 'boolean') return items ? 'radios' : 'checkbox';
  if (type === 'integer') return items ? 'choice' : 'number';
  return undefined;
}

/** The stored value of each field, or a default. The record can lack fields, and can have others. */
export const startValues = (schema: FormSchema, stored: Values = {}): Values =>
  Object.fromEntries(
    Object.entries(schema).map(([name, field]) => {
      // A stored null means "no" for a checkbox, and "none chosen" for a field with several choices.
      if (field.type === 'boolean' && stored[name] === null)
        return [name, field.items ? null : false];
      const value =
        field.detailIndex === undefined
          ? stored[name]
          : (stored['additional_details'] as string[] | undefined)?.[field.detailIndex];
      return [name, value ?? startValue(name, field)];
    }),
  );

function startValue(name: string, field: SchemaField): unknown {
  if (name === 'maximum_mark' || name === 'total_marks') return 0;
  if (field.type === 'array') return [];
  if (field.type === 'text' || field.detailIndex !== undefined) return '';
  return field.type === 'boolean' ? (field.default ?? false) : null;
}

/** A field is also disabled if its parent is disabled, whatever value the parent has. */
export function isEnabled(schema: FormSchema, name: string, values: Values): boolean {
  const { parent, parent_condition: condition, locked } = schema[name];
  if (locked) return false;
  if (!parent || condition == null || !schema[parent]) return true;
  return values[parent] === condition && isEnabled(schema, parent, values);
}

/** True if the form has an enabled field that depends on `schedule_publish`, such as the time. */
export const isScheduled = (schema: FormSchema, values: Values): boolean =>
  Object.keys(schema).some(
    (name) => schema[name].parent === 'schedule_publish' && isEnabled(schema, name, values),
  );

/** Spaces count as empty, but 0 doesn't. */
export const isEmpty = (value: unknown): boolean => !String((value as Amount | null) ?? '').trim();

/** Reads a number field. Returns NaN if the field is empty, because a missing mark is not 0. */
export const numberIn = (value: unknown): number =>
  isEmpty(value) ? NaN : amountIn(value as Amount);

/** HTML tags without text count as blank, but images, videos, lines and tables don't. */
const isBlank = (text: string, isHtml = false): boolean =>
  !(isHtml ? text.replace(/<(?!img|iframe|hr|table)[^>]*>|&nbsp;/g, '') : text).trim();

/**
 * The errors of each field. Fields that are disabled or that the user can't fill in have no errors.
 * Optional texts must not be blank either, unless `mayBeBlank` returns true.
 */
export function faultsOf(
  schema: FormSchema,
  values: Values,
  mayBeBlank: (name: string) => boolean = () => false,
): Record<string, Fault[]> {
  const faults = Object.entries(schema)
    .filter(([name, field]) => inputOf(name, field) && isEnabled(schema, name, values))
    .map(([name, field]): [string, Fault[]] => [
      name,
      faultsIn(name, field, values[name], mayBeBlank(name)),
    ]);
  return Object.fromEntries(faults.filter(([, found]) => found.length));
}

function faultsIn(name: string, field: SchemaField, value: unknown, mayBeBlank: boolean): Fault[] {
  const { optional, min, max } = field;
  const label = nameOf(name, field);
  const fault = (key: string, limits?: object): Fault => [key, { field: label, ...limits }];
  if (field.detailIndex !== undefined)
    return optional || value ? [] : [fault('assignments.errors.required')];
  const missing = [fault('assignments.errors.select')];
  switch (inputOf(name, field)) {
    // Files show their own errors. The details are only a heading.
    case 'files':
    case 'details':
      return [];
    case 'students':
      return (value as unknown[]).length ? [] : missing;
    case 'text':
    case 'editor': {
      const text = value as string;
      const isRefused =
        isBlank(text, name === 'content') && !(mayBeBlank && (optional || text.length));
      const isShort = !!text && text.length < (min ?? 0);
      const isLong = text.length > (max ?? Infinity);
      return [
        isShort && fault('assignments.errors.min_length', { minLength: min }),
        isLong && fault('assignments.errors.max_length', { maxLength: max }),
        isRefused && fault('assignments.errors.presence'),
      ].filter((found) => found !== false);
    }
  }
  if (isEmpty(value)) return optional ? [] : missing;
  if (field.type !== 'integer' || field.items) return [];
  const number = numberIn(value);
  if (Number.isNaN(number)) return [fault('assignments.errors.number')];
  if (number < (min ?? -Infinity)) return [fault('assignments.errors.min', { min })];
  return number > (max ?? Infinity) ? [fault('assignments.errors.max', { max })] : [];
}

/** The dictionaries translate these names. Other fields have the label that the server sent. */
function nameOf(name: string, { label }: SchemaField): string {
  const translatedNames: Record<string, string> = {
    title: 'Title',
    content: 'Content',
    student_ids: 'Students',
  };
  return translatedNames[name] ?? label ?? name;
}

/** Disabled fields are left out. */
export function valuesToSend(schema: FormSchema, values: Values): Values {
  const names = Object.keys(schema).filter((name) => isEnabled(schema, name, values));
  const details = names.filter((name) => schema[name].detailIndex !== undefined);
  return Object.fromEntries(
    names
      .filter((name) => !details.includes(name))
      .map((name) => [
        name,
        name === 'additional_details'
          ? details.map((detail) => values[detail])
          : valueToSend(schema[name], values[name]),
      ]),
  );
}

function valueToSend({ type }: SchemaField, value: unknown): unknown {
  if (type === 'text') return value;
  if (isEmpty(value)) return null;
  if (type === 'date_time') return dayjs(value as string).format('YYYY-MM-DDTHH:mm:ss');
  return type === 'integer' && !Number.isNaN(numberIn(value)) ? numberIn(value) : value;
}
