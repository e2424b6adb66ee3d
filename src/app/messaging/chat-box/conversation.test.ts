import { attachmentsOf, ChatMessage, groupMessagesByDate, lastMessages } from './conversation';

const messagesAt = (...times: string[]) =>
  times.map((message_time) => new ChatMessage({ message_time, body: message_time.slice(8) }));

const textsOf = (days: ReturnType<typeof groupMessagesByDate>) =>
  days.map(({ date, messages }) => [date, ...messages.map(({ body }) => body)].join(' '));

const days = groupMessagesByDate(
  messagesAt('2026-03-02T09:00', '2026-03-03T23:59', '2026-03-02T08:00', '2026-03-04T00:00'),
);

it('groups messages by their local day, in the order of the reply', () => {
  expect(textsOf(days)).toEqual([
    '2026-03-02 02T09:00 02T08:00',
    '2026-03-03 03T23:59',
    '2026-03-04 04T00:00',
  ]);
});

it.each([
  [0, []],
  [3, ['2026-03-02 02T08:00', '2026-03-03 03T23:59', '2026-03-04 04T00:00']],
  [99, textsOf(days)],
])('takes the last %i messages', (count, end) => {
  expect(textsOf(lastMessages(days, count))).toEqual(end);
});

it.each([
  ['a list', { attachments: [{ name: 'a' }], attachment: { name: 'b' } }, 'a'],
  ['an empty list', { attachments: [], attachment: { name: 'b' } }, ''],
  ['a single file', { attachment: { name: 'b' } }, 'b'],
  ['no file', { attachments: null }, ''],
])('finds the files of a message with %s', (_, record, names) => {
  const files = attachmentsOf(new ChatMessage(record));
  expect(files.map(({ name }) => name).join()).toBe(names);
});
