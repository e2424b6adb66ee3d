import { FormSchema, SchemaField, Values } from '../schema-form';

/** What a student fills in. Nothing here depends on another field. */
export const answerSchema = (schema: FormSchema): FormSchema =>
  Object.fromEntries(
    ['title', 'content', 'attachments']
      .filter((name) => schema[name])
      .map((name) => [name, { ...schema[name], parent: null }]),
  );

/** The server expects all fields of its schema, also those that nobody sees. */
export const answerToSend = (schema: FormSchema, written: Values): Values =>
  Object.fromEntries(
    Object.entries(schema).map(([name, field]) => [
      name,
      name in written ? written[name] : unseen(field),
    ]),
  );

const unseen = ({ type }: SchemaField) =>
  ({ text: '', integer: 0, array: [] as unknown[] })[type ?? ''] ?? null;
