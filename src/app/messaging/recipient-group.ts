import { signal } from '@angular/core';
import { Id } from '../core/models/model';

/** Of a group, "partial" means that some of its members are selected. */
export type SelectionStatus = 'null' | 'partial' | 'complete';

/** Somebody in a group. */
export interface GroupMember {
  readonly recipientId: Id;
  readonly title: string;
  readonly subtitle?: string;
  readonly selectionStatus: SelectionStatus;
}

/** A department or a class that a broadcast can go to, as a whole or to some of its members. */
export class RecipientGroup {
  readonly groupId: Id;
  readonly title: string;
  /** All that the server counts, however many have been loaded. */
  readonly recipientsCount: number;
  /** Those who have been loaded. */
  readonly recipients = signal<readonly GroupMember[]>([]);
  private readonly ownStatus = signal<SelectionStatus>('null');

  /** Of what the server says: the title may be missing, and the number may be a text. */
  constructor(group: {
    groupId: Id;
    title?: string | number | null;
    recipientsCount?: string | number | null;
  }) {
    this.groupId = group.groupId;
    this.title = String(group.title ?? '');
    this.recipientsCount = Number(group.recipientsCount) || 0;
  }

  /** The members decide it, once there are any. */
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

/** The members that the server lists, below those who are held: they keep their selection. */
export function mergeMembers(
  { recipients, selectionStatus }: RecipientGroup,
  loaded: readonly Omit<GroupMember, 'selectionStatus'>[],
): GroupMember[] {
  const members = new Map(recipients().map((member) => [String(member.recipientId), member]));
  for (const member of loaded) {
    const id = String(member.recipientId);
    // New to a group of which some are selected, nobody has chosen him.
    const status = selectionStatus === 'complete' ? 'complete' : 'null';
    if (!members.has(id)) members.set(id, { ...member, selectionStatus: status });
  }
  return [...members.values()];
}

/** Those whose title holds a text; blanks alone hide nobody. */
export function filterByTitle<Row extends { title: string }>(
  rows: readonly Row[],
  text: string,
): readonly Row[] {
  const wanted = text.toLowerCase();
  return wanted.trim() ? rows.filter(({ title }) => title.toLowerCase().includes(wanted)) : rows;
}
