import { signal } from '@angular/core';
import { Id } from '../core/models/model';

/** Only a group can be "partial". It means that some of its members are selected. */
export type SelectionStatus = 'null' | 'partial' | 'complete';

export interface GroupMember {
  readonly recipientId: Id;
  readonly title: string;
  readonly subtitle?: string;
  readonly selectionStatus: SelectionStatus;
}

/** A department or a class. A broadcast can go to all of its members, or to some of them. */
export class RecipientGroup {
  readonly groupId: Id;
  readonly title: string;
  /** The number of members on the server. */
  readonly recipientsCount: number;
  /** The loaded members. Empty until the user opens the group. */
  readonly recipients = signal<readonly GroupMember[]>([]);
  private readonly ownStatus = signal<SelectionStatus>('null');

  /** The server may omit the title, and may send the number as a text. */
  constructor(group: {
    groupId: Id;
    title?: string | number | null;
    recipientsCount?: string | number | null;
  }) {
    this.groupId = group.groupId;
    this.title = String(group.title ?? '');
    this.recipientsCount = Number(group.recipientsCount) || 0;
  }

  /** When the members are loaded, their selection decides the status of the group. */
  get selectionStatus(): SelectionStatus {
    const statuses = new Set(this.recipients().map((member) => member.selectionStatus));
    if (statuses.has('complete')) return statuses.has('null') ? 'partial' : 'complete';
    return statuses.has('null') ? 'null' : this.ownStatus();
  }

  set selectionStatus(selectionStatus: SelectionStatus) {
    this.ownStatus.set(selectionStatus);
    this.recipients.update((all) => all.map((member) => ({ ...member, selectionStatus })));
  }

  get selectedRecipients(): GroupMember[] {
    return this.recipients().filter((member) => member.selectionStatus === 'complete');
  }

  get selectedRecipientsCount(): number {
    return this.selectionStatus === 'complete'
      ? this.recipientsCount
      : this.selectedRecipients.length;
  }
}

/** Adds newly loaded members after the old ones, which keep their selection. */
export function mergeMembers(
  { recipients, selectionStatus }: RecipientGroup,
  loaded: readonly Omit<GroupMember, 'selectionStatus'>[],
): GroupMember[] {
  const members = new Map(recipients().map((member) => [String(member.recipientId), member]));
  for (const member of loaded) {
    const id = String(member.recipientId);
    // The new members of a partly selected group are not selected, because the user has not seen them yet.
    const status = selectionStatus === 'complete' ? 'complete' : 'null';
    if (!members.has(id)) members.set(id, { ...member, selectionStatus: status });
  }
  return [...members.values()];
}

/** Finds the rows whose title contains the text. If the text has only spaces, returns all rows. */
export function filterByTitle<Row extends { title: string }>(
  rows: readonly Row[],
  text: string,
): readonly Row[] {
  const query = text.toLowerCase();
  return query.trim() ? rows.filter(({ title }) => title.toLowerCase().includes(query)) : rows;
}
