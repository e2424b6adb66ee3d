/*
 * Checks how documents are saved and opened, by tapping through the real Downloader and looking at
 * the native calls that it causes. The phone tests use `onPhone`, which sets up a bridge with
 * prepared answers, then call `tap` and compare the recorded calls and the messages for the user.
 * The checks of a file's first characters and of free names call plain functions and need no
 * phone.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { installBridge, PhoneAnswers, withDefaults } from '../../../testing/phone';
import { provideTestServer } from '../../../testing/server';
import { CommonService } from '../feedback/common.service';
import { PersistentStore } from '../store/persistent-store';
import { isExpectedFile } from './verify-download';
import { DownloadRequest, freeName, pdfRequest } from './download';
import { Downloader } from './downloader';

/**
 * The name, `Receipt: 12 / "May".pdf`, has characters that get removed. Android saves
 * "Receipt12May.pdf". An iPhone keeps the spaces, two of them where the slash stood: "Receipt 12
 * May.pdf".
 */
const receipt = pdfRequest('Receipt: 12 / "May"', {
  url: 'https://docs.school.example/12 ü.pdf',
  sessionId: 's3',
});

/**
 * Means that the wanted name is free. A test that answers `Filesystem.stat` with success makes the
 * name taken.
 */
const NO_SUCH_FILE = { 'Filesystem.stat': { error: 'no such file' } };

function onPhone(platform: 'android' | 'ios', answers: PhoneAnswers = {}) {
  // Toasts and loader texts share one list, so that a test sees their order.
  const messages: string[] = [];
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      provideTestServer(),
      {
        provide: CommonService,
        useValue: {
          presentToast: (key: string) => Promise.resolve(messages.push(key)),
          whileLoading: (text: string) => (request: unknown) => (messages.push(text), request),
        },
      },
    ],
  });
  // The Downloader's constructor asks for the platform, so the bridge must be there before the
  // first tap creates it. The test's answers are spread last and so replace `NO_SUCH_FILE`.
  const phone = installBridge({
    platform,
    answers: withDefaults({ ...NO_SUCH_FILE, ...answers }),
  });
  // With this website, a download from docs.school.example keeps its headers, and one from
  // elsewhere.example loses them.
  TestBed.inject(PersistentStore).set('SCHOOL_WEBSITE', 'www.school.example');
  const callsOf = (name: string) =>
    phone.calls.filter((call) => call.name === name).map(({ options }) => options);
  // Every tap in a test gets the same Downloader, so two taps share its set of downloads under
  // way.
  const tap = (request: DownloadRequest = receipt) =>
    TestBed.inject(Downloader).downloadWithNotice(request, 'Downloading receipt');
  return { messages, phone, callsOf, tap };
}

it('saves a document once for two taps, under a name that phones can store, and opens it', async () => {
  const { messages, callsOf, tap } = onPhone('android');
  // The first tap notes the address before it waits for anything, so the second finds it there and
  // ends with undefined.
  expect(await Promise.all([tap(), tap()])).toEqual(['file:///documents/file', undefined]);
  // The toast comes before the check for a running download, so the second tap gets one too.
  expect(messages).toEqual(['toast.downloading', 'toast.downloading']);
  expect(callsOf('Filesystem.getUri')).toEqual([
    { path: 'Receipt12May.pdf', directory: 'DOCUMENTS' },
  ]);
  expect(callsOf('FileTransfer.downloadFile')).toEqual([
    {
      url: 'https://docs.school.example/12%20%C3%BC.pdf',
      path: '/documents/file',
      headers: { Cookie: '_lowtjm_ikcajas_=s3' },
    },
  ]);
  // Otherwise Android would also send the session of an online exam.
  expect(callsOf('CapacitorCookies.deleteCookie')).toEqual([
    { url: 'https://docs.school.example', key: '_lowtjm_ikcajas_' },
  ]);
  expect(callsOf('FileOpener.open')).toEqual([
    { filePath: 'file:///documents/file', contentType: 'application/pdf' },
  ]);
});

it.each([
  { platform: 'android', path: '/documents/خطة 1.mp4' },
  { platform: 'ios', path: 'file:///documents/%D8%AE%D8%B7%D8%A9%201.mp4' },
] as const)(
  'on $platform, saves a video with an Arabic name and opens it by its ending',
  async ({ platform, path }) => {
    // The phone answers with an encoded address. Android's transfer gets the decoded path, the
    // iPhone's gets the address as it is, and both open the file by the address.
    const filePath = 'file:///documents/%D8%AE%D8%B7%D8%A9%201.mp4';
    const { callsOf, tap } = onPhone(platform, { 'Filesystem.getUri': { uri: filePath } });
    await tap({ fileName: 'خطة 1.mp4', url: 'https://school.example/1' });
    expect(callsOf('FileTransfer.downloadFile')).toMatchObject([{ path }]);
    expect(callsOf('FileOpener.open')).toEqual([{ filePath, contentType: '' }]);
  },
);

// `openFile` tries twice before it gives up, hence 2. A file that can't be opened is still saved,
// so its address is returned.
it.each([
  { refused: 'FileTransfer.downloadFile', toast: 'toast.download_failed', opened: 0 },
  {
    refused: 'FileOpener.open',
    toast: 'toast.download_not_opened',
    opened: 2,
    file: 'file:///documents/file',
  },
])('shows $toast if the phone refuses $refused', async ({ refused, toast, opened, file }) => {
  const { messages, callsOf, tap } = onPhone('ios', { [refused]: { error: 'no' } });
  expect(await tap()).toBe(file);
  expect(messages).toEqual(['Downloading receipt', toast]);
  expect(callsOf('FileOpener.open')).toHaveLength(opened);
});

it('asks only once for access to the documents, even if the user refuses', async () => {
  const { messages, phone, tap } = onPhone('android', {
    'Filesystem.requestPermissions': { publicStorage: 'denied' },
  });
  expect(await tap()).toBeUndefined();
  expect(messages).toEqual(['toast.downloading', 'toast.download_failed']);
  // On Android 10 and older, every other call for files would ask again.
  const calls = phone.calls.map(({ name }) => name).filter((name) => name.startsWith('File'));
  // The prefix covers Filesystem, FileTransfer and FileOpener, so a refusal must end the download
  // before it saves or opens anything.
  expect(calls).toEqual(['Filesystem.requestPermissions']);
});

it('sends the session only to the school’s servers', async () => {
  const { callsOf, tap } = onPhone('ios');
  await tap({ ...receipt, url: 'https://elsewhere.example/12.pdf' });
  expect(callsOf('FileTransfer.downloadFile')).toMatchObject([{ headers: undefined }]);
});

it.each<{ fileName: unknown; savedName: string }>([
  { fileName: '?', savedName: 'file' },
  { fileName: '..', savedName: 'file' },
  { fileName: '[ ].pdf', savedName: 'file.pdf' },
  { fileName: null, savedName: 'file' },
  { fileName: 2024, savedName: '2024' },
  { fileName: 'خطة 1.pdf', savedName: 'خطة 1.pdf' },
])('saves a file called $fileName as "$savedName"', async ({ fileName, savedName }) => {
  // After a failed transfer the app deletes the file, and that call shows the chosen name. Of "[
  // ].pdf", " .pdf" is left, without a letter or digit before the ending, so it becomes
  // "file.pdf".
  const { callsOf, tap } = onPhone('ios', { 'FileTransfer.downloadFile': { error: 'no' } });
  await tap({ fileName: fileName as string, url: 'https://school.example/1' });
  expect(callsOf('Filesystem.deleteFile')).toEqual([{ path: savedName, directory: 'DOCUMENTS' }]);
});

it('does not replace or delete a file whose name differs only in capital letters', async () => {
  vi.spyOn(Date, 'now').mockReturnValue(5);
  // `Filesystem.stat` succeeds, so the name is taken and the new file gets the time, here 5, as a
  // prefix. Only that new file may be deleted.
  const { callsOf, tap } = onPhone('ios', {
    'FileTransfer.downloadFile': { error: 'no' },
    'Filesystem.stat': {},
  });
  await tap();
  expect(callsOf('Filesystem.deleteFile')).toMatchObject([{ path: '5_Receipt 12  May.pdf' }]);
});

// A "{" at the start is no proof of an error message: RTF files and notebooks have it, too. An
// Excel table may consist of HTML, so "Marks.xls" passes with it, while "12.mp4" doesn't.
it.each([
  { fileName: 'Invoice.pdf', start: '\n\n%PDF-1.4', accepted: true },
  { fileName: 'Invoice.pdf', start: '{"success": false}', accepted: false },
  { fileName: 'Invoice.pdf', start: '', accepted: false },
  { fileName: '12.mp4', start: '\0\0\0 ftypisom', accepted: true },
  { fileName: '12.mp4', start: '<!-- Guests --><HTML lang="en">', accepted: false },
  { fileName: 'Plan.doc', start: '{"code": 5, "error": "Signed out"}', accepted: false },
  { fileName: 'Notes.rtf', start: '{\\rtf1 "error": 1}', accepted: true },
  { fileName: 'Lesson.ipynb', start: '{"cells": []}', accepted: true },
  {
    fileName: 'Marks.xls',
    start: '<html xmlns:x="urn:schemas-microsoft-com:office:excel">',
    accepted: true,
  },
  { fileName: 'Lesson.html', start: '<!doctype html>', accepted: true },
  { fileName: 'Results.json', start: '{"success": true}', accepted: true },
])('accepts "$start" as the start of $fileName: $accepted', ({ fileName, start, accepted }) => {
  expect(isExpectedFile({ fileName }, start)).toBe(accepted);
});

it('deletes a web page that the server sends instead of the document', async () => {
  const page = btoa('\n<!DOCTYPE html><title>Sign in</title>');
  const { messages, callsOf, tap } = onPhone('android', { 'Filesystem.readFile': { data: page } });
  expect(await tap()).toBeUndefined();
  expect(messages).toEqual(['toast.downloading', 'toast.download_failed']);
  expect(callsOf('FileTransfer.downloadFile')).toHaveLength(1);
  expect(callsOf('Filesystem.deleteFile')).toHaveLength(1);
  expect(callsOf('FileOpener.open')).toEqual([]);
});

it.each([
  {
    refusedBy: 'the phone',
    answer: { error: 'no' },
    names: ['Receipt12May.pdf', '5_Receipt12May.pdf'],
  },
  {
    refusedBy: 'the server',
    answer: { error: 'no', data: { httpStatus: 404 } },
    names: ['Receipt12May.pdf'],
  },
])('on Android, tries $names if $refusedBy refuses', async ({ answer, names }) => {
  vi.spyOn(Date, 'now').mockReturnValue(5);
  const { callsOf, tap } = onPhone('android', { 'FileTransfer.downloadFile': answer });
  await tap();
  // The app asks for an address for each name that it tries, so these calls list the names in
  // order. A refusal with an HTTP status ends the download after the first name.
  expect(callsOf('Filesystem.getUri')).toEqual(
    names.map((path) => ({ path, directory: 'DOCUMENTS' })),
  );
});

it('opens the file from the notification if the user has left the page', async () => {
  const { phone, callsOf, tap } = onPhone('android');
  // Not awaited: the Downloader remembers the current page during this call and compares it after
  // saving, so the navigation must come in between.
  const saved = tap();
  await TestBed.inject(Router).navigateByUrl('/elsewhere');
  await saved;
  await vi.waitFor(() => expect(callsOf('LocalNotifications.schedule')).toHaveLength(1));
  expect(callsOf('FileOpener.open')).toEqual([]);

  const [{ notifications }] = callsOf('LocalNotifications.schedule') as {
    notifications: object[];
  }[];
  // The notification holds the address and type of the saved file, which the Downloader passes to
  // `openFile`.
  phone.emit('LocalNotifications.localNotificationActionPerformed', {
    notification: notifications[0],
  });
  await vi.waitFor(() => expect(callsOf('FileOpener.open')).toHaveLength(1));
});

it('shows the start and the end of a long download in the same notification', async () => {
  // `tap` must set its timer while `setTimeout` is fake. Otherwise the test would really have to
  // wait 3 seconds for the first notice.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  let arrive!: (answer: object) => void;
  const arrival = new Promise<object>((resolve) => (arrive = resolve));
  // The transfer stays open until the test calls `arrive`.
  const { callsOf, tap } = onPhone('android', { 'FileTransfer.downloadFile': arrival });
  const notices = () =>
    (
      callsOf('LocalNotifications.schedule') as { notifications: { id: number; body: string }[] }[]
    ).map(({ notifications: [{ id, body }] }) => ({ id, body }));
  const saved = tap();
  vi.advanceTimersByTime(3000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(notices()).toMatchObject([{ body: 'toast.downloading' }]));
  arrive({});
  await saved;
  await vi.waitFor(() => expect(notices()).toHaveLength(2));
  // The same id lets the second notice take the place of the first.
  expect(notices()[1]).toEqual({ id: notices()[0].id, body: 'toast.downloaded' });
  expect(callsOf('FileOpener.open')).toHaveLength(1);
});

it('finds a free name that is short enough', () => {
  const taken = new Set(['Plan.pdf', 'Plan_2.pdf', 'Notes']);
  const names = ['Plan.pdf', 'Notes', 'New.tar.gz', `${'x'.repeat(300)}.pdf`];
  // For "Plan.pdf", copies 1 and 2 are taken, so 3 is next. Only the last ending counts:
  // "New.tar.gz" is "New.tar" and ".gz". The cut to 70 characters spares the ending.
  expect(names.map((name) => freeName(name, taken))).toEqual([
    'Plan_3.pdf',
    'Notes_2',
    'New.tar.gz',
    `${'x'.repeat(70)}.pdf`,
  ]);
});
