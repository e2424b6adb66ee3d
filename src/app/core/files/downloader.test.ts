import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { installBridge, PhoneAnswers, withDefaults } from '../../../testing/phone';
import { provideTestServer } from '../../../testing/server';
import { CommonService } from '../feedback/common.service';
import { PersistentStore } from '../store/persistent-store';
import { isFile } from './arrived';
import { DownloadRequest, freeName, pdfRequest } from './download';
import { Downloader } from './downloader';

const receipt = pdfRequest('Receipt: 12 / "May"', {
  url: 'https://docs.school.example/12 ü.pdf',
  sessionId: 's3',
});

const NOTHING_THERE = { 'Filesystem.stat': { error: 'no such file' } };

function onPhone(platform: 'android' | 'ios', answers: PhoneAnswers = {}) {
  const shown: string[] = [];
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      provideTestServer(),
      {
        provide: CommonService,
        useValue: {
          presentToast: (key: string) => Promise.resolve(shown.push(key)),
          whileLoading: (text: string) => (request: unknown) => (shown.push(text), request),
        },
      },
    ],
  });
  const phone = installBridge({
    platform,
    answers: withDefaults({ ...NOTHING_THERE, ...answers }),
  });
  TestBed.inject(PersistentStore).set('SCHOOL_WEBSITE', 'www.school.example');
  const asked = (name: string) =>
    phone.calls.filter((call) => call.name === name).map(({ options }) => options);
  const tap = (request: DownloadRequest = receipt) =>
    TestBed.inject(Downloader).downloadWithNotice(request, 'Downloading receipt');
  return { shown, phone, asked, tap };
}

it('saves the document once under a name that phones can store, and opens it', async () => {
  const { shown, asked, tap } = onPhone('android');
  expect(await Promise.all([tap(), tap()])).toEqual(['file:///documents/file', undefined]);
  expect(shown).toEqual(['toast.downloading', 'toast.downloading']);
  expect(asked('Filesystem.getUri')).toEqual([
    { path: 'Receipt12May.pdf', directory: 'DOCUMENTS' },
  ]);
  expect(asked('FileTransfer.downloadFile')).toEqual([
    {
      url: 'https://docs.school.example/12%20%C3%BC.pdf',
      path: '/documents/file',
      headers: { Cookie: '_lowtjm_ikcajas_=s3' },
    },
  ]);
  expect(asked('FileOpener.open')).toEqual([
    { filePath: 'file:///documents/file', contentType: 'application/pdf' },
  ]);
});

it.each([
  { platform: 'android', path: '/documents/خطة 1.mp4' },
  { platform: 'ios', path: 'file:///documents/%D8%AE%D8%B7%D8%A9%201.mp4' },
] as const)(
  'on $platform, saves a film with an Arabic name and opens it by its ending',
  async ({ platform, path }) => {
    const filePath = 'file:///documents/%D8%AE%D8%B7%D8%A9%201.mp4';
    const { asked, tap } = onPhone(platform, { 'Filesystem.getUri': { uri: filePath } });
    await tap({ fileName: 'خطة 1.mp4', url: 'https://school.example/1' });
    expect(asked('FileTransfer.downloadFile')).toMatchObject([{ path }]);
    expect(asked('FileOpener.open')).toEqual([{ filePath, contentType: '' }]);
  },
);

it.each([
  { refused: 'FileTransfer.downloadFile', toast: 'toast.download_failed', opened: 0 },
  {
    refused: 'FileOpener.open',
    toast: 'toast.download_not_opened',
    opened: 2,
    file: 'file:///documents/file',
  },
])('says $toast when the phone refuses $refused', async ({ refused, toast, opened, file }) => {
  const { shown, asked, tap } = onPhone('ios', { [refused]: { error: 'no' } });
  expect(await tap()).toBe(file);
  expect(shown).toEqual(['Downloading receipt', toast]);
  expect(asked('FileOpener.open')).toHaveLength(opened);
});

it('takes the session to no other server than the school’s', async () => {
  const { asked, tap } = onPhone('ios');
  await tap({ ...receipt, url: 'https://elsewhere.example/12.pdf' });
  expect(asked('FileTransfer.downloadFile')).toMatchObject([{ headers: undefined }]);
});

it.each<{ fileName: unknown; kept: string }>([
  { fileName: '?', kept: 'file' },
  { fileName: '..', kept: 'file' },
  { fileName: '[ ].pdf', kept: 'file.pdf' },
  { fileName: null, kept: 'file' },
  { fileName: 2024, kept: '2024' },
  { fileName: 'خطة 1.pdf', kept: 'خطة 1.pdf' },
])('never takes the folder for a file called $fileName', async ({ fileName, kept }) => {
  const { asked, tap } = onPhone('ios', { 'FileTransfer.downloadFile': { error: 'no' } });
  await tap({ fileName: fileName as string, url: 'https://school.example/1' });
  expect(asked('Filesystem.deleteFile')).toEqual([{ path: kept, directory: 'DOCUMENTS' }]);
});

it('neither replaces nor deletes a file whose name the phone takes for the same', async () => {
  vi.spyOn(Date, 'now').mockReturnValue(5);
  const { asked, tap } = onPhone('ios', {
    'FileTransfer.downloadFile': { error: 'no' },
    'Filesystem.stat': {},
  });
  await tap();
  expect(asked('Filesystem.deleteFile')).toMatchObject([{ path: '5_Receipt 12  May.pdf' }]);
});

it.each([
  { fileName: 'Invoice.pdf', start: '\n\n%PDF-1.4', arrived: true },
  { fileName: 'Invoice.pdf', start: '{"success": false}', arrived: false },
  { fileName: 'Invoice.pdf', start: '', arrived: false },
  { fileName: '12.mp4', start: '\0\0\0 ftypisom', arrived: true },
  { fileName: '12.mp4', start: '<!-- Guests --><HTML lang="en">', arrived: false },
  { fileName: 'Plan.doc', start: '{"code": 5, "error": "Signed out"}', arrived: false },
  { fileName: 'Notes.rtf', start: '{\\rtf1 "error": 1}', arrived: true },
  { fileName: 'Lesson.ipynb', start: '{"cells": []}', arrived: true },
  {
    fileName: 'Marks.xls',
    start: '<html xmlns:x="urn:schemas-microsoft-com:office:excel">',
    arrived: true,
  },
  { fileName: 'Lesson.html', start: '<!doctype html>', arrived: true },
  { fileName: 'Results.json', start: '{"success": true}', arrived: true },
])('takes "$start" for $fileName: $arrived', ({ fileName, start, arrived }) => {
  expect(isFile({ fileName }, start)).toBe(arrived);
});

it('keeps no web page that came in place of the document', async () => {
  const page = btoa('\n<!DOCTYPE html><title>Sign in</title>');
  const { shown, asked, tap } = onPhone('android', { 'Filesystem.readFile': { data: page } });
  expect(await tap()).toBeUndefined();
  expect(shown).toEqual(['toast.downloading', 'toast.download_failed']);
  expect(asked('FileTransfer.downloadFile')).toHaveLength(1);
  expect(asked('Filesystem.deleteFile')).toHaveLength(1);
  expect(asked('FileOpener.open')).toEqual([]);
});

it.each([
  {
    refusal: 'a taken name',
    answer: { error: 'no' },
    names: ['Receipt12May.pdf', '5_Receipt12May.pdf'],
  },
  {
    refusal: 'the server',
    answer: { error: 'no', data: { httpStatus: 404 } },
    names: ['Receipt12May.pdf'],
  },
])('on Android, after $refusal refused, it has tried $names', async ({ answer, names }) => {
  vi.spyOn(Date, 'now').mockReturnValue(5);
  const { asked, tap } = onPhone('android', { 'FileTransfer.downloadFile': answer });
  await tap();
  expect(asked('Filesystem.getUri')).toEqual(
    names.map((path) => ({ path, directory: 'DOCUMENTS' })),
  );
});

it('leaves who has gone on alone, and opens the file from the notification of the phone', async () => {
  const { phone, asked, tap } = onPhone('android');
  const saved = tap();
  await TestBed.inject(Router).navigateByUrl('/elsewhere');
  await saved;
  await vi.waitFor(() => expect(asked('LocalNotifications.schedule')).toHaveLength(1));
  expect(asked('FileOpener.open')).toEqual([]);

  const [{ notifications }] = asked('LocalNotifications.schedule') as { notifications: object[] }[];
  phone.emit('LocalNotifications.localNotificationActionPerformed', {
    notification: notifications[0],
  });
  await vi.waitFor(() => expect(asked('FileOpener.open')).toHaveLength(1));
});

it('tells by a notification of the phone that a long download goes on, and that it is there', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  let arrive!: (answer: object) => void;
  const arrival = new Promise<object>((resolve) => (arrive = resolve));
  const { asked, tap } = onPhone('android', { 'FileTransfer.downloadFile': arrival });
  const notices = () =>
    (
      asked('LocalNotifications.schedule') as { notifications: { id: number; body: string }[] }[]
    ).map(({ notifications: [{ id, body }] }) => ({ id, body }));
  const saved = tap();
  vi.advanceTimersByTime(3000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(notices()).toMatchObject([{ body: 'toast.downloading' }]));
  arrive({});
  await saved;
  await vi.waitFor(() => expect(notices()).toHaveLength(2));
  expect(notices()[1]).toEqual({ id: notices()[0].id, body: 'toast.downloaded' });
  expect(asked('FileOpener.open')).toHaveLength(1);
});

it('takes no name that another file has, and none that is too long', () => {
  const taken = new Set(['Plan.pdf', 'Plan_2.pdf', 'Notes']);
  const names = ['Plan.pdf', 'Notes', 'New.tar.gz', `${'x'.repeat(300)}.pdf`];
  expect(names.map((name) => freeName(name, taken))).toEqual([
    'Plan_3.pdf',
    'Notes_2',
    'New.tar.gz',
    `${'x'.repeat(70)}.pdf`,
  ]);
});
