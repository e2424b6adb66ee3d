import { StoredFile } from '../../core/files/attachment-field';
import { AttachmentFile } from '../../core/files/attachment-file';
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

/** The files of an answer that has arrived already: what it has is not sent again, what it has too much goes. */
export function filesToSend(stored: readonly StoredFile[], files: readonly AttachmentFile[]) {
  const isSame = (one: StoredFile, other: AttachmentFile) =>
    one.attachment_name === other.name && Number(one.attachment_size) === other.size;
  return [
    ...stored.map((one) => ({ id: one.id, _destroy: !files.some((file) => isSame(one, file)) })),
    ...files
      .filter((file) => !stored.some((one) => isSame(one, file)))
      .map(({ id, record }) => ({ attachment: { id, ...record } })),
  ];
}
