import { chooseCamera } from './live-camera';

it.each([
  [['Front Camera', 'Back Camera'], 'Back Camera'],
  [['camera2 1, facing front', 'camera2 0, facing back'], 'camera2 0, facing back'],
  [[''], ''],
  [[], undefined],
])('of %j takes %j', (labels, expected) => {
  expect(chooseCamera(labels.map((label) => ({ label })))?.label).toBe(expected);
});
