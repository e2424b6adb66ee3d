import { getFileIcon, isImage, isPDF, isPreviewable } from './file-types';

const OPEN = 'application/vnd.openxmlformats-officedocument';

describe('types of files', () => {
  it.each<[type: string | null | undefined, icon: string, can: string]>([
    ['application/pdf', 'pdf', 'preview pdf'],
    ['application/x-pdf', 'file', 'preview pdf'],
    ['image/png', 'png', 'preview image'],
    ['IMAGE/PNG', 'png', 'preview'],
    ['image/jpeg', 'image', 'preview image'],
    ['image/gif', 'image', 'image'],
    ['application/msword', 'documentation', ''],
    [`${OPEN}.wordprocessingml.document; charset=binary`, 'documentation', ''],
    ['application/vnd.ms-excel', 'excel', ''],
    [`${OPEN}.spreadsheetml.sheet`, 'excel', ''],
    ['text/csv', 'csv', ''],
    ['text/plain', 'text', ''],
    ['application/vnd.ms-powerpoint', 'file', ''],
    ['', 'file', ''],
    [null, 'file', ''],
    [undefined, 'file', ''],
  ])('%s has the icon %s', (type, icon, can) => {
    expect(getFileIcon(type)).toBe(`assets/icon/student-document-icons/${icon}.png`);
    const results = { preview: isPreviewable(type), pdf: isPDF(type), image: isImage(type) };
    expect(
      Object.entries(results)
        .flatMap(([name, result]) => (result ? name : []))
        .join(' '),
    ).toBe(can);
  });
});
