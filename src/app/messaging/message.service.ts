import { HttpClient } from '@angular/common/http';
import { inject, Service, signal } from '@angular/core';
import { map, Observable } from 'rxjs';
import { AttachmentFile } from '../core/files/attachment-file';
import { assertData, Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';
import type { SendOnce } from './compose-message/send-once';
import { MessagePermissions } from './models';
import { GroupMember, RecipientGroup } from './recipient-group';

/** The list may be missing or null, so read it with `listOf`. */
type ListReply<Name extends string> = Reply & Partial<Record<Name, object[] | null>>;

/** The selected recipients in each group of a broadcast. The keys are the ids of the groups. */
export type SelectedRecipients = Record<Id, 'all' | Id[]>;

/** A conversation, the responses of one recipient to a broadcast, or a broadcast without responses. */
export type DeletionKind = 'normal' | 'response_conversation' | 'no_responses';

export interface NewMessage {
  subject: string;
  message: string;
  canReply: boolean;
  messageTo: 'student' | 'parent' | 'both' | 'employee';
  attachments: readonly AttachmentFile[];
}

/** A broadcast that the user has begun to write. It is stored while the user edits the recipients. */
export interface ComposeMessageData {
  subject: string;
  message: string;
  messageStudent: boolean;
  messageParent: boolean;
  enableReplies: boolean;
  attachments: readonly AttachmentFile[];
  /** Remembers earlier attempts to send the broadcast. */
  sendOnce: SendOnce;
}

/** Loads and sends messages, and stores the broadcast that the user is writing. */
@Service()
export class MessageService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/messages`;

  private readonly recipientGroups = signal<Readonly<Record<Id, RecipientGroup>>>({});
  private readonly composeMessageData = signal<ComposeMessageData | undefined>(undefined);

  loadThreads(page: number) {
    return this.http.get<ListReply<'message_threads'> & { can_message?: boolean }>(this.url, {
      params: { page },
    });
  }

  /** Loads the broadcasts that the user has sent. */
  loadGroupThreads(page: number) {
    return this.http.get<ListReply<'message_threads'>>(this.url, {
      params: { type: 'group_threads', page },
    });
  }

  /** Loads the messages of a conversation, or the responses to a broadcast. */
  loadMessages<Messages = object>(threadId: Id, page: number) {
    return this.http.get<Reply & Messages>(this.addressOf(threadId), { params: { page } });
  }

  /** Loads the conversation between the sender and one recipient of a broadcast. */
  loadResponseConversation<Messages = object>(id: Id, recipient_id: Id, page = 1) {
    return this.http.get<Reply & Messages>(`${this.url}/group_response`, {
      params: { id, recipient_id, page },
    });
  }

  loadBroadcastRecipients(threadId: Id, page: number) {
    return this.http.get<ListReply<'recipients'>>(this.addressOf(threadId), {
      params: { type: 'recipients', page },
    });
  }

  replyMessage(
    body: string,
    thread_id: Id,
    recipient_id: Id,
    attachments: readonly AttachmentFile[],
  ): Observable<Reply> {
    return this.http.post<Reply>(`${this.url}/reply`, {
      thread_id,
      body,
      recipient_id,
      attachments: attachments.map(({ record }) => record),
    });
  }

  /** Sends a message to a person's id, or a broadcast to groups: `{ batches: { 12: 'all' } }`. */
  sendMessage(
    to: Id | Partial<Record<'departments' | 'batches', SelectedRecipients>>,
    { subject, message, canReply, messageTo, attachments }: NewMessage,
  ) {
    const isBroadcast = typeof to === 'object';
    // APP_API_URL ends with a slash. For broadcasts, the server expects a second one.
    const broadcasts = `${AppSettings.APP_API_URL}/api/messages/create_broadcast_message`;
    return this.http.post<Reply & { message_thread?: object }>(
      isBroadcast ? broadcasts : this.url,
      {
        subject,
        ...(isBroadcast ? { recipients: to } : { recipient_ids: [to] }),
        body: message,
        is_group_message: isBroadcast,
        can_reply: canReply,
        message_to: messageTo,
        attachments: attachments.map(({ record }) => record),
      },
    );
  }

  deleteThread(id: Id, recipient_id: Id, kind: DeletionKind): Observable<Reply> {
    return this.http.post<Reply>(`${this.url}/apply_actions`, [], {
      params: {
        id,
        act: 'delete',
        ...(kind === 'response_conversation' && { recipient_id }),
        ...(kind === 'no_responses' && { type: 'hard' }),
      },
    });
  }

  getQuickContacts() {
    return this.http.get<Reply & { message_permissions?: object }>(`${this.url}/quick_contacts`);
  }

  getMessagePermissons(): Observable<MessagePermissions> {
    return this.getQuickContacts().pipe(
      map(assertData('message_permissions')),
      map(({ message_permissions }) => new MessagePermissions(message_permissions)),
    );
  }

  getSearchResults(query: string) {
    return this.http.get<ListReply<'results'>>(`${this.url}/recipients`, { params: { query } });
  }

  /** Loads whether a message to a student can also go to their guardians, and the other way round. */
  getIndividualPermissions(recipient_id: Id) {
    return this.http.get<Reply & { result?: object }>(`${this.url}/can_message_both`, {
      params: { recipient_id },
    });
  }

  loadDepartments() {
    return this.http.get<ListReply<'departments'>>(`${this.url}/available_departments`);
  }

  loadBatches() {
    return this.http.get<ListReply<'batches'>>(`${this.url}/available_batches`);
  }

  /** Loads the classes, with the number of their guardians. */
  loadParentsBatches() {
    return this.http.get<ListReply<'batches'>>(`${this.url}/available_parent_batches`);
  }

  loadEmployees(department_id: Id) {
    return this.http.get<ListReply<'employees'>>(`${this.url}/department_employees`, {
      params: { department_id },
    });
  }

  loadStudents(batch_id: Id) {
    return this.http.get<ListReply<'students'>>(`${this.url}/batch_students`, {
      params: { batch_id },
    });
  }

  loadParents(batch_id: Id) {
    return this.http.get<ListReply<'parents'>>(`${this.url}/batch_parents`, {
      params: { batch_id },
    });
  }

  addRecipientGroup(group: RecipientGroup): void {
    this.recipientGroups.update((groups) => ({ ...groups, [group.groupId]: group }));
  }

  getRecipientGroup(groupId: Id): RecipientGroup | undefined {
    return this.recipientGroups()[groupId];
  }

  /** Returns the groups sorted by title. Capital letters come before small ones. */
  getRecipientGroupArray(): RecipientGroup[] {
    return Object.values(this.recipientGroups()).sort((a, b) =>
      a.title < b.title ? -1 : a.title > b.title ? 1 : 0,
    );
  }

  getRecipientsArray(groupId: Id): readonly GroupMember[] {
    return this.getRecipientGroup(groupId)?.recipients() ?? [];
  }

  updateRecipients(groupId: Id, members: readonly GroupMember[]): void {
    this.getRecipientGroup(groupId)?.recipients.set(members);
  }

  getSelectedRecipientsCount(): number {
    return Object.values(this.recipientGroups()).reduce(
      (sum, group) => sum + group.selectedRecipientsCount,
      0,
    );
  }

  getSelectedBroadcastRecipients(): SelectedRecipients {
    const selected: SelectedRecipients = {};
    for (const group of Object.values(this.recipientGroups())) {
      if (group.selectionStatus === 'complete') selected[group.groupId] = 'all';
      else if (group.selectionStatus === 'partial')
        selected[group.groupId] = group.selectedRecipients.map(({ recipientId }) => recipientId);
    }
    return selected;
  }

  clearAllRecipients(): void {
    this.recipientGroups.set({});
  }

  saveComposeMessageData(data: ComposeMessageData): void {
    this.composeMessageData.set(data);
  }

  getComposeMessageData(): ComposeMessageData | undefined {
    return this.composeMessageData();
  }

  clearComposeMessageData(): void {
    this.composeMessageData.set(undefined);
  }

  private readonly addressOf = (threadId: Id) => `${this.url}/${encodeURIComponent(threadId)}`;
}
