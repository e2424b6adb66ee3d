/*
 * Checks the fault that `faultOf` finds for a type and size, and the record that a form sends for
 * an uploaded file. Both are computed from plain values, without a phone or a server.
 */
import { AttachmentFile } from './attachment-file';
import { FILE_IS_TOO_LARGE, faultOf, UNSUPPORTED_FILE } from './file.provider';

const MB = 1024 * 1024;
/**
 * Sets no size, so the default of 5 MB applies: a PNG of 2 MB fails only by its type.
 */
const onlyPdf = { allowedTypes: ['application/pdf'] };

describe('the limits of a chosen file', () => {
  it.each([
    { type: 'application/pdf', size: 5 * MB, fault: undefined, when: 'exactly the limit' },
    { type: 'application/pdf', size: 6 * MB, fault: FILE_IS_TOO_LARGE, when: 'above the limit' },
    {
      type: 'application/zip',
      size: 6 * MB,
      fault: UNSUPPORTED_FILE,
      when: 'too large, and of a wrong type',
    },
    { type: 'image/svg+xml', size: 1024, fault: undefined, when: 'a drawing' },
    { type: 'application/vnd.ms-excel', size: 1024, fault: undefined, when: 'a table' },
    {
      type: 'image/png',
      size: 2 * MB,
      limits: { ...onlyPdf, allowedSize: MB },
      fault: FILE_IS_TOO_LARGE,
      when: 'the form limits size and type',
    },
    {
      type: 'image/png',
      size: 2 * MB,
      limits: onlyPdf,
      fault: UNSUPPORTED_FILE,
      when: 'the form limits only the type',
    },
    {
      type: 'application/pdf',
      size: 6 * MB,
      limits: { ...onlyPdf, allowedSize: 0 },
      fault: FILE_IS_TOO_LARGE,
      when: 'the size limit of the form is 0',
    },
  ])('$type of $size bytes: $fault ($when)', ({ limits, fault, ...file }) => {
    expect(faultOf(file, limits)).toBe(fault);
  });
});

describe('the record of an uploaded file', () => {
  it.each([
    { path: 'temp/1/my%20report.pdf', sent: 'temp/1/my report.pdf' },
    { path: 'temp/1/50%_off.pdf', sent: 'temp/1/50%_off.pdf' },
  ])('sends $sent for the stored $path', ({ path, sent }) => {
    const file = new AttachmentFile({
      name: ' my  report.pdf',
      type: 'application/pdf',
      size: 3,
      // The record doesn't read the content. Its size of 3 comes from the picked file.
      read: () => Promise.resolve(new Blob(['pdf'])),
    });
    // "%20" is decoded to a space. In "50%_off.pdf" the percent sign starts no valid code, so
    // decoding throws and the path is sent as it is.
    file.path = path;
    // The space at the start is trimmed, then each of the two inner spaces becomes an underscore.
    expect(file.record).toEqual({
      attachment_name: 'my__report.pdf',
      attachment_type: 'application/pdf',
      attachment_size: 3,
      attachment_path: sent,
    });
  });
});
