/*
 * Checks how a form recovers from a lost reply: whether a stored record is the one that was sent,
 * and which files still have to go out.
 */
import { AttachmentFile } from '../core/files/attachment-file';
import { filesToSend, isArrived } from './arrived';

const sent = {
  title: 'Questions',
  content: '<p>Unit 2 &amp; 3</p>',
  duedate: '2026-12-24T22:00:00',
  student_ids: [12, 7],
};

// Each row changes some fields of `sent` to make the stored record; an empty object leaves it the
// same, so in the last row the 3 answers alone decide. The first row differs only in the entity, a
// line break and the order of ids, which must not matter.
it.each<[string, object, number | undefined, boolean]>([
  [
    'the same, as the server writes it',
    { content: '<p>Unit 2 & 3</p>\n', student_ids: [7, 12] },
    0,
    true,
  ],
  ['last week’s', { duedate: '2026-12-17T22:00:00' }, 0, false],
  ['without a due date', { duedate: null }, 0, false],
  ['for other students', { student_ids: [7] }, 0, false],
  ['with other words', { content: '<p>Unit 4</p>' }, 0, false],
  ['answered already', {}, 3, false],
])('knows what was sent before: %s', (_, stored, totalAnswers, expected) => {
  expect(isArrived(sent, { values: { ...sent, ...stored }, totalAnswers })).toBe(expected);
});

it('sends after a lost reply only what the record still lacks', () => {
  const file = (name: string) => ({ id: name, name, size: 5, record: {} }) as AttachmentFile;
  // The server gives sizes as text, the form as numbers, so "5" has to match 5.
  const stored = (id: number, name: string, _destroy?: boolean) => ({
    id,
    attachment_name: name,
    attachment_size: '5',
    _destroy,
  });
  const files = [file('new'), file('newest')];
  const before = [stored(1, 'kept'), stored(2, 'off', true), stored(3, 'off now', true)];
  // 2 is gone already, "new" and a file that was removed since have arrived.
  const now = [stored(1, 'kept'), stored(3, 'off now'), stored(4, 'new'), stored(5, 'removed')];
  // Record 1 stays and 3 is still to be taken off. Record 4 is "new", so it is kept and not sent
  // again; 5 matches no file of the form and goes. Only "newest" is uploaded.
  expect(filesToSend(files, before, now)).toEqual([
    { id: 1, _destroy: false },
    { id: 3, _destroy: true },
    { id: 4, _destroy: false },
    { id: 5, _destroy: true },
    { attachment: { id: 'newest' } },
  ]);
});
