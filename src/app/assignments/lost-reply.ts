import { dayjs } from '../core/dates/dates';
import { StoredFile } from '../core/files/attachment-field';
import { AttachmentFile } from '../core/files/attachment-file';
import { plainText } from '../core/filters/plain-text';
import { Id } from '../core/models/model';
import { AssignmentEditConfig } from './assignment.provider';
import { Values } from './schema-form';

/*
 * The server can save a record although its reply gets lost. Then the retry updates this record, so that
 * the server doesn't save it twice.
 */

/** Also compares the due date and the students, because teachers often use a title and a text again. */
export const isSentRecord = (
  sent: Values,
  { values, totalAnswers }: Pick<AssignmentEditConfig, 'values' | 'totalAnswers'>,
): boolean =>
  !totalAnswers &&
  values['title'] === sent['title'] &&
  plainText(values['content'] as string) === plainText(sent['content'] as string) &&
  timestampOf(values['duedate']) === timestampOf(sent['duedate']) &&
  sortedIds(values['student_ids']) === sortedIds(sent['student_ids']);

const timestampOf = (time: unknown) => (time ? dayjs(time as string).valueOf() : undefined);
const sortedIds = (ids: unknown) => String([...((ids as Id[] | null) ?? [])].sort());

/**
 * Returns the files of a form as the server expects them. For a retry after a lost reply, `onServer` are
 * the record's current files. Files that have arrived are not sent again, and files that the server has
 * already deleted are not deleted again.
 */
export function filesToSend(
  files: readonly AttachmentFile[],
  stored: readonly StoredFile[],
  onServer = stored,
) {
  const isSameFile = (storedFile: StoredFile, file: AttachmentFile) =>
    storedFile.attachment_name === file.name && Number(storedFile.attachment_size) === file.size;
  const arrived = onServer.filter(({ id }) => !stored.some((storedFile) => storedFile.id === id));
  return [
    ...onServer.map((storedFile) => ({
      id: storedFile.id,
      _destroy: arrived.includes(storedFile)
        ? !files.some((file) => isSameFile(storedFile, file))
        : !!stored.find(({ id }) => id === storedFile.id)!._destroy,
    })),
    ...files
      .filter((file) => !arrived.some((storedFile) => isSameFile(storedFile, file)))
      .map(({ id, record }) => ({ attachment: { id, ...record } })),
  ];
}
