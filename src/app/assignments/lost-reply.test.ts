/*
 * Checks how a retry recognizes a record that the server has already saved, and which files it
 * then still sends.
 */
import { AttachmentFile } from '../core/files/attachment-file';
import { filesToSend, isSentRecord } from './lost-reply';

/**
 * The values of the lost request. Each row below overrides some of them to form the record on the
 * server.
 */
const sent = {
  title: 'Questions',
  content: '<p>Unit 2 &amp; 3</p>',
  duedate: '2026-12-24T22:00:00',
  student_ids: [12, 7],
};

// The number is the count of answers. The last row overrides nothing, so only its 3 answers make
// the result false.
it.each<[string, object, number | undefined, boolean]>([
  [
    'the same, with other HTML and another order of students',
    { content: '<p>Unit 2 & 3</p>\n', student_ids: [7, 12] },
    0,
    true,
  ],
  ['with another due date', { duedate: '2026-12-17T22:00:00' }, 0, false],
  ['without a due date', { duedate: null }, 0, false],
  ['for other students', { student_ids: [7] }, 0, false],
  ['with another text', { content: '<p>Unit 4</p>' }, 0, false],
  ['already answered', {}, 3, false],
])('checks if a stored assignment is the sent one: %s', (_, stored, totalAnswers, expected) => {
  expect(isSentRecord(sent, { values: { ...sent, ...stored }, totalAnswers })).toBe(expected);
});

it('sends only the files that the record still lacks after a lost reply', () => {
  // The size is a number here and a text in `stored`, so a match also needs the conversion in
  // `filesToSend`.
  const file = (name: string) => ({ id: name, name, size: 5, record: {} }) as AttachmentFile;
  const stored = (id: number, name: string, _destroy?: boolean) => ({
    id,
    attachment_name: name,
    attachment_size: '5',
    _destroy,
  });
  const files = [file('new'), file('newest')];
  const atStart = [stored(1, 'kept'), stored(2, 'deleted', true), stored(3, 'deleted later', true)];
  // The lost request has deleted file 2 and added "new" and "removed". Then the user has removed "removed".
  const onServer = [
    stored(1, 'kept'),
    stored(3, 'deleted later'),
    stored(4, 'new'),
    stored(5, 'removed'),
  ];
  // Files 4 and 5 are not in `atStart`, so they count as arrived: 4 matches "new" and stays, while
  // 5 matches no file of the form and is deleted. File 3 keeps its mark from `atStart`, and file 2
  // is left out because the server no longer has it.
  expect(filesToSend(files, atStart, onServer)).toEqual([
    { id: 1, _destroy: false },
    { id: 3, _destroy: true },
    { id: 4, _destroy: false },
    { id: 5, _destroy: true },
    { attachment: { id: 'newest' } },
  ]);
});
