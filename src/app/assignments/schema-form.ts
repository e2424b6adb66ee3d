import { dayjs } from '../core/dates/dates';
import { FileLimits } from '../core/files/file.provider';
import { Amount, amountIn } from '../core/texts/amounts';
import { AdditionalDetail } from './records';

/** How the server describes a field of a form. */
export interface SchemaField {
  type?: string;
  /** Anything but true makes it required; only an explicit false earns it a star. */
  optional?: boolean;
  label?: string;
  /** Of a number or a text's length; `max` of attachments is the size of all, in bytes. */
  min?: number | null;
  max?: number | null;
  default?: boolean;
  /** The field is on only while another one is, and holds this value. */
  parent?: string | null;
  parent_condition?: unknown;
  /** Choices, or what a list is made of. */
  items?: unknown;
  /** Choices of a "select". */
  options?: string[] | Record<string, string>;
  /** Most attachments. */
  count?: number;
  /** Off, whatever its parent holds. */
  locked?: boolean;
  /** Of one of the school's own fields: where its text stands in `additional_details`. */
  place?: number;
}

/** The fields by the names under which their values are sent, in the order of the screen. */
export type FormSchema = Record<string, SchemaField>;
export type Values = Record<string, unknown>;

/** Key of a text and the values in it. */
export type Fault = [key: string, values: Record<string, unknown>];

export interface Choice {
  name: string;
  value: unknown;
}

/** Of a "select", the value is the place of the option. */
export const choicesOf = ({ type, items, options }: SchemaField): Choice[] =>
  type === 'select'
    ? Object.values(options ?? {}).map((name, value) => ({ name, value }))
    : (items as Choice[]);

export const detailsOf = (schema: FormSchema): AdditionalDetail[] =>
  (schema['additional_details']?.items ?? []) as AdditionalDetail[];

/** The school's own fields follow their heading, like any others. */
export const withDetails = (schema: FormSchema): FormSchema =>
  Object.fromEntries(
    Object.entries(schema).flatMap(([name, field]) => [
      [name, field],
      ...(name === 'additional_details' ? detailsOf(schema) : []).map(
        ({ id, type, label, is_mandatory, options }, place) => [
          `${name}/${id}`,
          {
            type,
            label,
            place,
            optional: !is_mandatory,
            items: options?.map((option) => ({ name: option, value: option })),
          },
        ],
      ),
    ]),
  ) as FormSchema;

/** Of each file that is attached. */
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

/** What the user fills a field in with; nothing for those that the form itself fills, or can't. */
export function inputOf(name: string, { type, items, place }: SchemaField): InputKind | undefined {
  if (place !== undefined) return DETAIL_INPUTS[type ?? ''];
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

/** Stored values where there are some; a record may lack fields, and have others. */
export const startValues = (schema: FormSchema, stored: Values = {}): Values =>
  Object.fromEntries(
    Object.entries(schema).map(([name, field]) => {
      // A stored null is a "no", and none of several choices.
      if (field.type === 'boolean' && stored[name] === null)
        return [name, field.items ? null : false];
      const value =
        field.place === undefined
          ? stored[name]
          : (stored['additional_details'] as string[] | undefined)?.[field.place];
      return [name, value ?? startValue(name, field)];
    }),
  );

function startValue(name: string, field: SchemaField): unknown {
  if (name === 'maximum_mark' || name === 'total_marks') return 0;
  if (field.type === 'array') return [];
  if (field.type === 'text' || field.place !== undefined) return '';
  return field.type === 'boolean' ? (field.default ?? false) : null;
}

/** A field whose parent is off is off itself, whatever the parent holds. */
export function isOn(schema: FormSchema, name: string, values: Values): boolean {
  const { parent, parent_condition: condition, locked } = schema[name];
  if (locked) return false;
  if (!parent || condition == null || !schema[parent]) return true;
  return values[parent] === condition && isOn(schema, parent, values);
}

/** Publishing is planned while a field that hangs on the plan is on. */
export const isScheduled = (schema: FormSchema, values: Values): boolean =>
  Object.keys(schema).some(
    (name) => schema[name].parent === 'schedule_publish' && isOn(schema, name, values),
  );

/** 0 is a value; blanks are not. */
export const isEmpty = (value: unknown): boolean => !String((value as Amount | null) ?? '').trim();

/** Reads a number field. Returns NaN if the field is empty, because a missing mark is not 0. */
export const numberIn = (value: unknown): number =>
  isEmpty(value) ? NaN : amountIn(value as Amount);

/** Tags without words are nothing written; a picture or a film is. */
const isBlank = (text: string, isMarkup = false): boolean =>
  !(isMarkup ? text.replace(/<(?!img|iframe|hr|table)[^>]*>|&nbsp;/g, '') : text).trim();

/**
 * What keeps the form from being sent, by field; only what can be filled in does. Optional texts
 * refuse blanks all the same, except for those that `mayBeBlank`.
 */
export function faultsOf(
  schema: FormSchema,
  values: Values,
  mayBeBlank: (name: string) => boolean = () => false,
): Record<string, Fault[]> {
  const faults = Object.entries(schema)
    .filter(([name, field]) => inputOf(name, field) && isOn(schema, name, values))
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
  if (field.place !== undefined)
    return optional || value ? [] : [fault('assignments.errors.required')];
  const missing = [fault('assignments.errors.select')];
  switch (inputOf(name, field)) {
    // They tell of their faults themselves.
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

/** Dictionaries know some fields by these names. */
function nameOf(name: string, { label }: SchemaField): string {
  const known: Record<string, string> = {
    title: 'Title',
    content: 'Content',
    student_ids: 'Students',
  };
  return known[name] ?? label ?? name;
}

/** Fields that are off are left out. */
export function valuesToSend(schema: FormSchema, values: Values): Values {
  const names = Object.keys(schema).filter((name) => isOn(schema, name, values));
  const details = names.filter((name) => schema[name].place !== undefined);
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
