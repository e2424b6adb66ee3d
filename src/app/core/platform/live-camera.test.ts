/*
 * Checks that the label search ignores case, takes the matching camera in any position, and
 * otherwise returns undefined.
 */
import { findBackCamera } from './live-camera';

it.each([
  [['Front Camera', 'Back Camera'], 'Back Camera'],
  [['camera2 1, facing front', 'camera2 0, facing back'], 'camera2 0, facing back'],
  [['Frontkamera', 'Rückkamera'], undefined],
])('of %j finds %j', (labels, expected) => {
  expect(findBackCamera(labels.map((label) => ({ label })))?.label).toBe(expected);
});
