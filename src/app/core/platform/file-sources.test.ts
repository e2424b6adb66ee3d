import { installBridge, withDefaults } from '../../../testing/phone';
import { FileSources } from './file-sources';

const pick = (answer: object) => {
  installBridge({ platform: 'android', answers: withDefaults({ 'FilePicker.pickFiles': answer }) });
  return new FileSources().pickDocument();
};
const files = [{ name: 'Plan.DOC', size: 4, path: 'content://plan' }];

it('knows the type of a file by its name where the phone does not tell it', async () => {
  expect(await pick({ files })).toMatchObject({
    name: 'Plan.DOC',
    type: 'application/msword',
    size: 4,
  });
});

it('takes no page that says so for a file that is gone', async () => {
  const answers = [new Response('Not found', { status: 404 }), new Response('text')];
  vi.spyOn(window, 'fetch').mockImplementation(() => Promise.resolve(answers.shift()!));
  const file = await pick({ files });
  await expect(file!.read()).rejects.toThrow('404');
  expect((await file!.read()).size).toBe(4);
});

it('reads a film, for which an iPhone tells no status', async () => {
  const reply = Object.defineProperties(new Response('film'), {
    ok: { value: false },
    status: { value: 0 },
  });
  vi.spyOn(window, 'fetch').mockResolvedValue(reply);
  const file = await pick({ files });
  expect((await file!.read()).size).toBe(4);
});

it('answers nothing when the user backs out', async () => {
  expect(await pick({ error: 'pickFiles canceled.' })).toBeUndefined();
});
