const OFFICE = 'application/vnd.openxmlformats-officedocument';
const OPEN_DOCUMENT = 'application/vnd.oasis.opendocument';

const mimeTypes = new Map([
  ['png', 'image/png'],
  ['jpeg', 'image/jpeg'],
  ['jpg', 'image/jpeg'],
  ['gif', 'image/gif'],
  ['bmp', 'image/bmp'],
  ['pdf', 'application/pdf'],
  ['ppt', 'application/vnd.ms-powerpoint'],
  ['pptx', `${OFFICE}.presentationml.presentation`],
  ['doc', 'application/msword'],
  ['docx', `${OFFICE}.wordprocessingml.document`],
  ['xls', 'application/vnd.ms-excel'],
  ['xlsx', `${OFFICE}.spreadsheetml.sheet`],
  ['csv', 'text/csv'],
  ['rtf', 'application/rtf'],
  ['rt', 'text/richtext'],
  ['txt', 'text/plain'],
  ['svg', 'image/svg+xml'],
  ['odp', `${OPEN_DOCUMENT}.presentation`],
  ['ods', `${OPEN_DOCUMENT}.spreadsheet`],
  ['odt', `${OPEN_DOCUMENT}.text`],
  ['tsv', 'text/tab-separated-values'],
  ['wpd', 'application/wordperfect'],
  ['xl', 'application/excel'],
  ['xla', 'application/x-excel'],
  ['xlb', 'application/vnd.ms-excel'],
]);

/** The type that a file's ending stands for, letter case counting; null for an unknown one. */
export const getMimeType = (fileName: string): string | null =>
  mimeTypes.get(fileName.slice(fileName.lastIndexOf('.') + 1)) ?? null;

/** The type of a file whose ending is unknown. */
export const UNKNOWN_TYPE = 'application/octet-stream';

/** The type to open or download a file with. */
export const getMimeTypeFromFileName = (fileName?: string | number | null): string =>
  getMimeType(String(fileName ?? '').toLowerCase()) ?? UNKNOWN_TYPE;
