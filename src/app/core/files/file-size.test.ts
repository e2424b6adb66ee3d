import { formatFileSize } from './file-size';

it.each([
  [0, '0 Bytes'],
  [1000, '1000 Bytes'],
  [1536, '1.5 KB'],
  [5 * 1024 ** 2, '5 MB'],
  [1024 ** 3, '1 GB'],
])('%i bytes read "%s"', (bytes, text) => {
  expect(formatFileSize(bytes)).toBe(text);
});
