import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { layBridge, PhoneAnswers, withDefaults } from '../../../testing/phone';
import { CommonService } from '../feedback/common.service';
import { freeName, pdfRequest } from './download';
import { Downloader } from './downloader';

const receipt = pdfRequest('Receipt: 12 / "May"', {
  url: 'https://school/12 ü.pdf',
  sessionId: 's3',
});

function onPhone(platform: 'android' | 'ios', answers: PhoneAnswers = {}) {
  const shown: string[] = [];
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      {
        provide: CommonService,
        useValue: {
          presentToast: (key: string) => Promise.resolve(shown.push(key)),
          whileLoading: (text: string) => (request: unknown) => (shown.push(text), request),
        },
      },
    ],
  });
  const phone = layBridge({ platform, answers: withDefaults(answers) });
  const asked = (name: string) =>
    phone.calls.filter((call) => call.name === name).map(({ options }) => options);
  const tap = () => TestBed.inject(Downloader).downloadWithNotice(receipt, 'Downloading receipt');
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
      url: 'https://school/12%20%C3%BC.pdf',
      path: 'file:///documents/file',
      headers: { Cookie: '_lowtjm_ikcajas_=s3' },
    },
  ]);
  expect(asked('FileOpener.open')).toEqual([
    { filePath: 'file:///documents/file', contentType: 'application/pdf' },
  ]);
});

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
