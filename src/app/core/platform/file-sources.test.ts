import { layBridge, withDefaults } from '../../../testing/phone';
import { FileSources } from './file-sources';

const pick = async (answer: object) => {
  layBridge({ platform: 'android', answers: withDefaults({ 'FilePicker.pickFiles': answer }) });
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('text'));
  const check = vi.fn();
  const file = await new FileSources().pickDocument(check);
  return { file, checked: check.mock.lastCall?.[0] as unknown };
};

it('knows the type of a file by its name where the phone does not tell it', async () => {
  const files = [{ name: 'Plan.DOC', size: 4, path: 'content://plan' }];
  const { file, checked } = await pick({ files });
  expect(checked).toEqual({ type: 'application/msword', size: 4 });
  expect(file).toMatchObject({ name: 'Plan.DOC', type: 'application/msword', size: 4 });
});

it('answers nothing when the user backs out', async () => {
  expect((await pick({ error: 'pickFiles canceled.' })).file).toBeUndefined();
});
