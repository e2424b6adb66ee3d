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

const group = (title: string, groupId = 12) =>
  new RecipientGroup({ groupId, title, recipientsCount: 30 });

const members = (...statuses: SelectionStatus[]): GroupMember[] =>
  statuses.map((selectionStatus, index) => ({
    recipientId: index + 1,
    title: `Member ${index + 1}`,
    selectionStatus,
  }));

describe('the selection of a broadcast', () => {
  let service: MessageService;
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTestServer()] });
    service = TestBed.inject(MessageService);
  });

  it.each<[string, SelectionStatus, SelectionStatus[], SelectionStatus, number, object]>([
    ['untouched', 'null', [], 'null', 0, {}],
    ['taken as a whole, unopened', 'complete', [], 'complete', 30, { 12: 'all' }],
    [
      'whose members are all selected',
      'null',
      ['complete', 'complete'],
      'complete',
      30,
      { 12: 'all' },
    ],
    ['taken and emptied one by one', 'complete', ['null', 'null'], 'null', 0, {}],
    ['with some selected', 'null', ['null', 'complete'], 'partial', 1, { 12: [2] }],
  ])('a group %s', (_how, own, statuses, status, count, sent) => {
    const one = group('Grade 5');
    one.selectionStatus = own;
    service.addRecipientGroup(one);
    service.updateRecipients(12, members(...statuses));
    expect(one.selectionStatus).toBe(status);
    expect(service.getSelectedRecipientsCount()).toBe(count);
    expect(service.getSelectedBroadcastRecipients()).toEqual(sent);
  });

  it('lists groups by title, and one of each id', () => {
    for (const [index, title] of ['b', 'old', 'a', 'A'].entries())
      service.addRecipientGroup(group(title, index));
    service.addRecipientGroup(group('Z', 1));
    expect(service.getRecipientGroupArray().map(({ title }) => title)).toEqual([
      'A',
      'Z',
      'a',
      'b',
    ]);
  });
});

it('gives the status of a group to all of its members', () => {
  const one = group('Grade 5');
  one.recipients.set(members('null', 'complete'));
  one.selectionStatus = 'complete';
  expect(one.selectedRecipients).toHaveLength(2);
  one.selectionStatus = 'null';
  expect(one.selectedRecipients).toHaveLength(0);
});

it.each<[SelectionStatus, SelectionStatus[], string]>([
  ['complete', [], '1 complete, 2 complete, 3 complete'],
  ['null', [], '1 null, 2 null, 3 null'],
  ['null', ['complete', 'null'], '1 complete, 2 null, 3 null'],
  ['null', ['complete', 'complete'], '1 complete, 2 complete, 3 complete'],
])('a group that is "%s" and holds %o gets new members', (own, held, merged) => {
  const one = group('Grade 5');
  one.selectionStatus = own;
  one.recipients.set(members(...held));
  const loaded = members('null', 'null', 'null').map(({ selectionStatus: _, ...facts }) => facts);
  expect(
    mergeMembers(one, loaded)
      .map((member) => `${member.recipientId} ${member.selectionStatus}`)
      .join(', '),
  ).toBe(merged);
});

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
