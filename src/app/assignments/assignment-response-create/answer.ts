import { FormSchema, SchemaField, Values } from '../schema-form';

const SHOWN_FIELDS = ['title', 'content', 'attachments'];

/** The fields that the student fills in, in the order of the schema. They lose their `parent`, so that they are always enabled. */
export const answerSchema = (schema: FormSchema): FormSchema =>
  Object.fromEntries(
    Object.entries(schema)
      .filter(([name]) => SHOWN_FIELDS.includes(name))
      .map(([name, field]) => [name, { ...field, parent: null }]),
  );

/** The server expects all fields of its schema, also those that the form doesn't show. */
export const answerToSend = (schema: FormSchema, values: Values): Values =>
  Object.fromEntries(
    Object.entries(schema).map(([name, field]) => [
      name,
      name in values ? values[name] : emptyValue(field),
    ]),
  );

const emptyValue = ({ type }: SchemaField) =>
  ({ text: '', integer: 0, array: [] as unknown[] })[type ?? ''] ?? null;
