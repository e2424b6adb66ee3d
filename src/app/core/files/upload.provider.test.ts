/*
 * Runs UploadProvider against Angular's fake HTTP backend, from reading the file through the
 * policy request to the post to the storage. Each test starts an upload, answers the open requests
 * by hand and then awaits `ending`, which holds the outcome as a plain value. The order matters:
 * the storage request exists only after the policy has been answered.
 */
import {
  HttpBackend,
  HttpEventType,
  HttpXhrBackend,
  provideHttpClient,
} from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TopicBus } from '../bus/topic-bus';
import { AttachmentFile } from './attachment-file';
import { UploadProvider } from './upload.provider';

const policy = {
  upload_url: 'https://storage.example/bucket',
  AWSAccessKeyId: 'id',
  acl: 'private',
  success_action_status: '201',
  policy_document: 'document',
  upload_signature: 'signed',
  max_file_size: '5242880',
  permitted_file_types: 'image/png',
  'x-amz-meta-school': 'riverside',
};

describe('UploadProvider', () => {
  let server: HttpTestingController;
  let file: AttachmentFile;
  let ending: Promise<unknown>;
  const read = vi.fn(() => Promise.resolve(new Blob(['png'])));

  // upload2 rejects with "abort". Catching it here turns it into a value, so a failure that comes
  // while a test is still answering requests is no unhandled rejection.
  const upload = () => {
    ending = TestBed.inject(UploadProvider)
      .upload2(file, 'leave_attachment')
      .catch((reason: unknown) => reason);
  };

  beforeEach(() => {
    // The provider builds its storage client directly on HttpXhrBackend. Without the alias, the
    // controller would not see the post to the storage.
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        { provide: HttpXhrBackend, useExisting: HttpBackend },
      ],
    });
    server = TestBed.inject(HttpTestingController);
    file = new AttachmentFile({
      name: 'a b.png',
      type: 'image/png',
      size: 3,
      read,
    });
  });
  afterEach(() => vi.useRealTimers());

  const answerPolicy = async () => {
    // The file is read asynchronously before the policy is requested, so the request is not there
    // at once. The storage request follows synchronously from the flush and needs no waiting.
    const asked = await vi.waitFor(() =>
      server.expectOne((request) => request.params.get('model_name') === 'leave_attachment'),
    );
    asked.flush({ success: true, policy });
    return server.expectOne(policy.upload_url);
  };

  it('sends the fields that the storage expects, the file last, and keeps the path of the reply', async () => {
    upload();
    const storing = await answerPolicy();
    const fields = [...(storing.request.body as FormData).keys()];
    // upload_signature and policy_document are renamed, the three fields mapped to null are
    // missing, and a field unknown to the provider keeps its name.
    expect(fields).toEqual([
      'key',
      'AWSAccessKeyId',
      'acl',
      'success_action_status',
      'policy',
      'signature',
      'x-amz-meta-school',
      'file',
    ]);
    expect((storing.request.body as FormData).get('key')).toMatch(/^temp\/\d{13}\/a_b\.png$/);

    storing.event({ type: HttpEventType.UploadProgress, loaded: 1, total: 3 });
    expect(file.uploadProgress()).toBe(33);

    storing.flush('<Post><Key>temp/1/a_b.png</Key></Post>', { status: 201, statusText: 'Created' });
    expect(await ending).toBe('completed');
    expect(file.path).toBe('temp/1/a_b.png');
    expect(file.uploadComplete()).toBe(true);
  });

  it.each([
    {
      end: 'the reply has no path',
      by: async () => (await answerPolicy()).flush('', { status: 204, statusText: 'No Content' }),
    },
    {
      end: 'the storage refuses it',
      by: async () => (await answerPolicy()).flush('', { status: 403, statusText: 'Forbidden' }),
    },
    {
      end: 'the school refuses the policy',
      by: async () =>
        (await vi.waitFor(() => server.expectOne(() => true))).flush('', {
          status: 500,
          statusText: 'Error',
        }),
    },
    {
      end: 'the network is lost',
      // The loss ends the stream without a value, which makes firstValueFrom reject.
      by: async () => {
        await answerPolicy();
        TestBed.inject(TopicBus).publish('event:no_network');
      },
    },
    {
      end: 'a minute passes without progress',
      // Progress restarts the limit of 60 seconds: 118 seconds in total pass without failure, and
      // the upload fails 60 seconds after the last event.
      by: async () => {
        const storing = await answerPolicy();
        await vi.advanceTimersByTimeAsync(59_000);
        storing.event({ type: HttpEventType.UploadProgress, loaded: 1, total: 3 });
        await vi.advanceTimersByTimeAsync(59_000);
        expect(file.isCanceled()).toBe(false);
        await vi.advanceTimersByTimeAsync(1000);
      },
    },
  ])('marks the upload as failed if $end', async ({ by }) => {
    // This must precede the upload, which schedules its timeout as soon as it starts.
    vi.useFakeTimers();
    upload();
    await by();
    expect(await ending).toBe('abort');
    expect(file.isCanceled()).toBe(true);
    expect(file.uploadComplete()).toBe(false);
  });

  it.each([
    { problem: 'can not be read', reading: () => Promise.reject(new Error('Gone')) },
    { problem: 'is empty', reading: () => Promise.resolve(new Blob()) },
  ])('sends no file that $problem, and succeeds at the next try', async ({ reading }) => {
    // Only the first read fails. The second try uses the same file object and gets the default
    // content of 3 bytes.
    read.mockImplementationOnce(reading);
    upload();
    expect(await ending).toBe('abort');
    expect(file.isCanceled()).toBe(true);
    server.expectNone(() => true);

    upload();
    const storing = await answerPolicy();
    expect(((storing.request.body as FormData).get('file') as File).size).toBe(3);
  });
});
