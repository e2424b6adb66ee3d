/*
 * Checks how the selection of groups and members becomes the recipients of a broadcast. The first
 * tests go through `MessageService`, which collects the groups, counts the recipients and builds
 * the data to send. The others use a `RecipientGroup` directly: its status and those of its
 * members must agree in both directions, and members that load later must fit in with the
 * selection. The last test covers the text filter.
 */
import { MessageService } from './message.service';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../testing/server';
import {
  filterByTitle,
  GroupMember,
  mergeMembers,
  RecipientGroup,
  SelectionStatus,
} from './recipient-group';

/**
 * The 30 recipients are the size that the group claims, independent of how many members a test
 * gives it.
 */
const group = (title: string, groupId = 12) =>
  new RecipientGroup({ groupId, title, recipientsCount: 30 });

/**
 * The ids count from 1, so the second status belongs to the member with the id 2.
 */
const members = (...statuses: SelectionStatus[]): GroupMember[] =>
  statuses.map((selectionStatus, index) => ({
    recipientId: index + 1,
    title: `Member ${index + 1}`,
    selectionStatus,
  }));

describe('the recipients of a broadcast', () => {
  let service: MessageService;
  // The service keeps its groups between calls, so each test gets a new one.
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTestServer()] });
    service = TestBed.inject(MessageService);
  });

  // The columns are the name, the group's own status, the statuses of its members, and then the
  // expected status, count and data. A complete group counts as its 30 recipients and is sent as
  // 'all', even if only two members are listed. A partial group counts and lists its selected
  // members: with only member 2 selected, the count is 1 and the data is `{ 12: [2] }`.
  it.each<[string, SelectionStatus, SelectionStatus[], SelectionStatus, number, object]>([
    ['without a selection', 'null', [], 'null', 0, {}],
    ['selected before its members are loaded', 'complete', [], 'complete', 30, { 12: 'all' }],
    ['with all members selected', 'null', ['complete', 'complete'], 'complete', 30, { 12: 'all' }],
    ['whose members were deselected again', 'complete', ['null', 'null'], 'null', 0, {}],
    ['with some members selected', 'null', ['null', 'complete'], 'partial', 1, { 12: [2] }],
  ])('sends the right recipients for a group %s', (_, ownStatus, statuses, status, count, sent) => {
    const grade = group('Grade 5');
    grade.selectionStatus = ownStatus;
    service.addRecipientGroup(grade);
    // The members arrive after the group's own status is set. Once there are members, they decide:
    // 'complete' with two deselected members becomes 'null'. With an empty list, the own status
    // remains.
    service.updateRecipients(12, members(...statuses));
    expect(grade.selectionStatus).toBe(status);
    expect(service.getSelectedRecipientsCount()).toBe(count);
    expect(service.getSelectedBroadcastRecipients()).toEqual(sent);
  });

  it('sorts groups by title, and replaces a group with the same id', () => {
    // The index serves as the id, so 'old' gets the id 1, and 'Z' takes its place below.
    for (const [index, title] of ['b', 'old', 'a', 'A'].entries())
      service.addRecipientGroup(group(title, index));
    service.addRecipientGroup(group('Z', 1));
    // Capital letters come before small ones: 'Z' stands before 'a', which an alphabetical order
    // by locale would not give.
    expect(service.getRecipientGroupArray().map(({ title }) => title)).toEqual([
      'A',
      'Z',
      'a',
      'b',
    ]);
  });
});

it('applies the status of a group to all of its members', () => {
  const grade = group('Grade 5');
  // The members start with mixed statuses, so each assignment below has to change at least one of
  // them.
  grade.recipients.set(members('null', 'complete'));
  grade.selectionStatus = 'complete';
  expect(grade.selectedRecipients).toHaveLength(2);
  grade.selectionStatus = 'null';
  expect(grade.selectedRecipients).toHaveLength(0);
});

// Members that the group already has keep their status, and new ones take the status of the group.
// With the old members 'complete' and 'null', the group is partly selected, and member 3 starts as
// 'null'. With two complete members, the group counts as complete despite the 'null' set before,
// so member 3 becomes 'complete'.
it.each<[SelectionStatus, SelectionStatus[], string]>([
  ['complete', [], '1 complete, 2 complete, 3 complete'],
  ['null', [], '1 null, 2 null, 3 null'],
  ['null', ['complete', 'null'], '1 complete, 2 null, 3 null'],
  ['null', ['complete', 'complete'], '1 complete, 2 complete, 3 complete'],
])('adds members to a group with the status "%s" and the members %o', (ownStatus, old, merged) => {
  const grade = group('Grade 5');
  grade.selectionStatus = ownStatus;
  grade.recipients.set(members(...old));
  // Removes the status, because `mergeMembers` has to supply it for loaded members.
  const loaded = members('null', 'null', 'null').map(({ selectionStatus: _, ...member }) => member);
  expect(
    mergeMembers(grade, loaded)
      .map((member) => `${member.recipientId} ${member.selectionStatus}`)
      .join(', '),
  ).toBe(merged);
});

// Capital letters don't matter, and a match may be anywhere in the title. A text of spaces alone
// finds all rows, while 'x' finds none, which `join` turns into ''.
it.each([
  ['grade', 'Grade 5,Grade 10'],
  [' 1', 'Grade 10'],
  ['  ', 'Grade 5,Grade 10,Office'],
  ['x', ''],
])('the text "%s" finds %s', (text, found) => {
  const rows = ['Grade 5', 'Grade 10', 'Office'].map((title) => ({ title }));
  expect(
    filterByTitle(rows, text)
      .map(({ title }) => title)
      .join(),
  ).toBe(found);
});
