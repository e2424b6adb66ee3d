import { dayjs } from '../core/dates/dates';
import { StoredFile } from '../core/files/attachment-field';
import { AttachmentFile } from '../core/files/attachment-file';
import { plainText } from '../core/filters/plain-text';
import { Id } from '../core/models/model';
import { AssignmentEditConfig } from './assignment.provider';
import { Values } from './schema-form';

/*
 * A reply can get lost after the server has stored what was sent. The next try then changes that
 * record, so that there are never two.
 */

/** Whether a record is just what was sent. Teachers like to use a title again, and a text too. */
export const isArrived = (
  sent: Values,
  { values, totalAnswers }: Pick<AssignmentEditConfig, 'values' | 'totalAnswers'>,
): boolean =>
  !totalAnswers &&
  values['title'] === sent['title'] &&
  plainText(values['content'] as string) === plainText(sent['content'] as string) &&
  momentOf(values['duedate']) === momentOf(sent['duedate']) &&
  idsIn(values['student_ids']) === idsIn(sent['student_ids']);

const momentOf = (time: unknown) => (time ? dayjs(time as string).valueOf() : undefined);
const idsIn = (ids: unknown) => String([...((ids as Id[] | null) ?? [])].sort());

/**
 * The files of a form as it sends them. After a lost reply, `onServer` are those that the record has
 * by now: what has arrived is not sent again, and what is gone is not taken off a second time.
 */
export function filesToSend(
  files: readonly AttachmentFile[],
  stored: readonly StoredFile[],
  onServer = stored,
) {
  const isSame = (one: StoredFile, other: AttachmentFile) =>
    one.attachment_name === other.name && Number(one.attachment_size) === other.size;
  const arrived = onServer.filter(({ id }) => !stored.some((one) => one.id === id));
  return [
    ...onServer.map((one) => ({
      id: one.id,
      _destroy: arrived.includes(one)
        ? !files.some((file) => isSame(one, file))
        : !!stored.find(({ id }) => id === one.id)!._destroy,
    })),
    ...files
      .filter((file) => !arrived.some((one) => isSame(one, file)))
      .map(({ id, record }) => ({ attachment: { id, ...record } })),
  ];
}
