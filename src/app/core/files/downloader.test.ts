import { TestBed } from '@angular/core/testing';
import { layBridge, PhoneAnswers, withDefaults } from '../../../testing/phone';
import { CommonService } from '../feedback/common.service';
import { pdfRequest } from './download';
import { Downloader } from './downloader';

const receipt = pdfRequest('Receipt: 12 / "May"', {
  url: 'https://school/12 ü.pdf',
  sessionId: 's3',
});

async function download(platform: 'android' | 'ios', answers: PhoneAnswers = {}) {
  const shown: string[] = [];
  TestBed.configureTestingModule({
    providers: [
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
  const tap = () => TestBed.inject(Downloader).downloadWithNotice(receipt, 'Downloading receipt');
  await Promise.all([tap(), tap()]);
  return { shown, calls: phone.calls };
}

it('saves the document once under a name that phones can store, and opens it', async () => {
  const { shown, calls } = await download('android');
  expect(shown).toEqual(['toast.downloading', 'toast.downloading']);
  expect(calls.map(({ options }) => options)).toEqual([
    { path: 'Receipt12May.pdf', directory: 'DOCUMENTS' },
    {
      url: 'https://school/12%20%C3%BC.pdf',
      path: 'file:///documents/file',
      headers: { Cookie: '_lowtjm_ikcajas_=s3' },
    },
    { filePath: 'file:///documents/file', contentType: 'application/pdf' },
  ]);
});

it.each([
  { refused: 'FileTransfer.downloadFile', toast: 'toast.download_failed', opened: 0 },
  { refused: 'FileOpener.open', toast: 'toast.download_not_opened', opened: 2 },
])('says $toast when the phone refuses $refused', async ({ refused, toast, opened }) => {
  const { shown, calls } = await download('ios', { [refused]: { error: 'no' } });
  expect(shown).toEqual(['Downloading receipt', toast]);
  expect(calls.filter(({ name }) => name === 'FileOpener.open')).toHaveLength(opened);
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
  const { calls } = await download('android', { 'FileTransfer.downloadFile': answer });
  const tried = calls.filter(({ name }) => name === 'Filesystem.getUri');
  expect(tried.map(({ options }) => (options as { path: string }).path)).toEqual(names);
});
