import { dayText } from '../../core/dates/dates';
import { AttachmentFile } from '../../core/files/attachment-file';
import { plainText } from '../../core/filters/plain-text';
import { Id, Model } from '../../core/models/model';
import { MessageAttachment } from '../models';

export class ChatMessage extends Model {
  declare messageTime: string;
  declare senderId: Id;
  /** HTML. */
  declare body?: string | null;
  declare attachments?: MessageAttachment[] | null;
  /** Older messages have a single file instead of the list. */
  declare attachment?: MessageAttachment | null;
}

export class ChatConversation extends Model {
  declare replyPossible?: boolean;
  declare recipientId?: Id;
  /** Oldest first. */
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

/** Keeps the order in which the server sends the messages. */
export function groupMessagesByDate(messages: readonly ChatMessage[]): DayGroup[] {
  const days = new Map<string, ChatMessage[]>();
  for (const message of messages) {
    const date = dayText(message.messageTime);
    days.set(date, [...(days.get(date) ?? []), message]);
  }
  return [...days].map(([date, messages]) => ({ date, messages }));
}

/** The last `count` messages, grouped by day. */
export function lastMessages(days: readonly DayGroup[], count: number): DayGroup[] {
  const lastDays: DayGroup[] = [];
  for (const { date, messages } of days.toReversed()) {
    if (count <= 0) break;
    lastDays.unshift({ date, messages: messages.slice(-count) });
    count -= messages.length;
  }
  return lastDays;
}

export const attachmentsOf = ({ attachments, attachment }: ChatMessage): MessageAttachment[] =>
  attachments === undefined && attachment ? [attachment] : (attachments ?? []);

/** The text and the files of a message, as the user has entered them. */
export interface MessageContent {
  text: string;
  attachments: readonly Pick<AttachmentFile, 'name'>[];
}

/** Equal for messages with the same text and the same files. */
const contentKey = (text: string, files: readonly { name?: string | null }[]) =>
  [text.trim().replace(/\s+/g, ' '), ...files.map(({ name }) => name).sort()].join('\n');

export const hasSameContent = (message: MessageContent, other: MessageContent): boolean =>
  contentKey(message.text, message.attachments) === contentKey(other.text, other.attachments);

/** Counts the messages that have this content. */
export function countSameContent(
  messages: readonly ChatMessage[],
  content: MessageContent,
): number {
  const key = contentKey(content.text, content.attachments);
  return messages.filter(
    (message) => contentKey(plainText(message.body), attachmentsOf(message)) === key,
  ).length;
}
