type ContentType = string | null | undefined;

const WORD = [
  'application/msword',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
];
const EXCEL = [
  'application/vnd.ms-excel',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
];

/** The icon of each type. The first match counts. */
const ICONS: [icon: string, matches: (type: string) => boolean][] = [
  ['png', (type) => type === 'image/png'],
  ['image', (type) => type.startsWith('image/')],
  ['pdf', (type) => type === 'application/pdf'],
  ['documentation', (type) => WORD.some((word) => type.includes(word))],
  ['excel', (type) => EXCEL.some((excel) => type.includes(excel))],
  ['csv', (type) => type.includes('text/csv')],
  ['text', (type) => type.startsWith('text/')],
];

export function getFileIcon(contentType: ContentType): string {
  const type = contentType?.toLowerCase() ?? '';
  const icon = ICONS.find(([, matches]) => matches(type))?.[0] ?? 'file';
  return `assets/icon/student-document-icons/${icon}.png`;
}

export const isPreviewable = (contentType: ContentType): boolean =>
  /pdf|png|jpe?g/i.test(contentType ?? '');

/** These two decide which documents have a thumbnail. Unlike `isPreviewable`, they are case-sensitive. */
export const isPDF = (contentType: ContentType): boolean => !!contentType?.includes('pdf');
export const isImage = (contentType: ContentType): boolean => !!contentType?.includes('image');
