import { dayText } from '../../core/dates/dates';
import { AttachmentFile } from '../../core/files/attachment-file';
import { plainText } from '../../core/filters/plain-text';
import { Id, Model } from '../../core/models/model';
import { MessageAttachment } from '../models';

export class ChatMessage extends Model {
  declare messageTime: string;
  declare senderId: Id;
  /** Markup. */
  declare body?: string | null;
  declare attachments?: MessageAttachment[] | null;
  /** Of older messages, which have no list. */
  declare attachment?: MessageAttachment | null;
}

export class ChatConversation extends Model {
  declare replyPossible?: boolean;
  declare recipientId?: Id;
  /** The oldest first. */
  declare messages?: ChatMessage[] | null;

  constructor(reply?: object) {
    super(reply, { messages: ChatMessage });
  }
}

export interface DayGroup {
  /** YYYY-MM-DD. */
  date: string;
  messages: ChatMessage[];
}

/** In the order in which the server sends them. */
export function groupMessagesByDate(messages: readonly ChatMessage[]): DayGroup[] {
  const days = new Map<string, ChatMessage[]>();
  for (const message of messages) {
    const date = dayText(message.messageTime);
    days.set(date, [...(days.get(date) ?? []), message]);
  }
  return [...days].map(([date, messages]) => ({ date, messages }));
}

/** The last messages, in their days. */
export function endOf(days: readonly DayGroup[], count: number): DayGroup[] {
  const end: DayGroup[] = [];
  for (const { date, messages } of days.toReversed()) {
    if (count <= 0) break;
    end.unshift({ date, messages: messages.slice(-count) });
    count -= messages.length;
  }
  return end;
}

export const attachmentsOf = ({ attachments, attachment }: ChatMessage): MessageAttachment[] =>
  attachments === undefined && attachment ? [attachment] : (attachments ?? []);

/** A message as its author wrote it. */
export interface Written {
  text: string;
  attachments: readonly Pick<AttachmentFile, 'name'>[];
}

const wordsOf = (text: string, files: readonly { name?: string | null }[]) =>
  [text.trim().replace(/\s+/g, ' '), ...files.map(({ name }) => name).sort()].join('\n');

export const isSame = (one: Written, other: Written): boolean =>
  wordsOf(one.text, one.attachments) === wordsOf(other.text, other.attachments);

/** How many of the messages say the same, with the same files. */
export function countAlike(messages: readonly ChatMessage[], written: Written): number {
  const words = wordsOf(written.text, written.attachments);
  return messages.filter((one) => wordsOf(plainText(one.body), attachmentsOf(one)) === words)
    .length;
}
