/*
 * Picks a document through a simulated Android file picker and checks its type, its reading and a
 * cancelled choice.
 */
import { installBridge, withDefaults } from '../../../testing/phone';
import { FileSources } from './file-sources';

const pick = (answer: object) => {
  installBridge({ platform: 'android', answers: withDefaults({ 'FilePicker.pickFiles': answer }) });
  return new FileSources().pickDocument();
};
/**
 * It has no mimeType, blob or webPath, so the type comes from the name and read fetches the path.
 */
const files = [{ name: 'Plan.DOC', size: 4, path: 'content://plan' }];

it('finds the type of a file by its name if the phone does not tell it', async () => {
  expect(await pick({ files })).toMatchObject({
    name: 'Plan.DOC',
    type: 'application/msword',
    size: 4,
  });
});

it('fails if the file is gone, and can read it later', async () => {
  // Each fetch takes the next reply: the first read gets the 404, the second the four bytes of
  // "text". A failed read must therefore not be remembered.
  const answers = [new Response('Not found', { status: 404 }), new Response('text')];
  vi.spyOn(window, 'fetch').mockImplementation(() => Promise.resolve(answers.shift()!));
  const file = await pick({ files });
  await expect(file!.read()).rejects.toThrow('404');
  expect((await file!.read()).size).toBe(4);
});

it('reads a video, for which an iPhone sends no status', async () => {
  // The Response constructor rejects status 0, so the properties are overridden afterwards.
  const reply = Object.defineProperties(new Response('film'), {
    ok: { value: false },
    status: { value: 0 },
  });
  vi.spyOn(window, 'fetch').mockResolvedValue(reply);
  const file = await pick({ files });
  expect((await file!.read()).size).toBe(4);
});

it('returns undefined if the user cancels', async () => {
  expect(await pick({ error: 'pickFiles canceled.' })).toBeUndefined();
});
