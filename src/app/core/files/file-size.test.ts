/*
 * Checks the choice of unit, also for sizes that are invalid or beyond the largest unit.
 */
import { formatFileSize } from './file-size';

const texts = {
  get: (key: string, values?: Record<string, unknown> | null) =>
    `${String(values?.['size'])} ${key.split('.').at(-1)}`,
};

// The last row stays in gb: 3 * 1024 = 3072.
it.each([
  [0, '0 bytes'],
  [NaN, '0 bytes'],
  [1000, '1000 bytes'],
  [1536, '1.5 kb'],
  [5 * 1024 ** 2, '5 mb'],
  [3 * 1024 ** 4, '3072 gb'],
])('writes %d bytes as "%s"', (bytes, text) => {
  expect(formatFileSize(bytes, texts)).toBe(text);
});
