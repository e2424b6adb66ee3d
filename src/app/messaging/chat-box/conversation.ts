import { dayText } from '../../core/dates/dates';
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
