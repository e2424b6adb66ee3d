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

  beforeEach(() => {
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
      content: new Blob(['png']),
    });
    ending = TestBed.inject(UploadProvider)
      .upload2(file, 'leave_attachment')
      .catch((reason: unknown) => reason);
  });

  const answerPolicy = () => {
    server
      .expectOne((request) => request.params.get('model_name') === 'leave_attachment')
      .flush({ success: true, policy });
    return server.expectOne(policy.upload_url);
  };

  it('sends the storage what its form expects, the file last, and keeps the path that it answers', async () => {
    const upload = answerPolicy();
    const fields = [...(upload.request.body as FormData).keys()];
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
    expect((upload.request.body as FormData).get('key')).toMatch(/^temp\/\d{13}\/a_b\.png$/);

    upload.event({ type: HttpEventType.UploadProgress, loaded: 1, total: 3 });
    expect(file.uploadProgress()).toBe(33);

    upload.flush('<Post><Key>temp/1/a_b.png</Key></Post>', { status: 201, statusText: 'Created' });
    expect(await ending).toBe('completed');
    expect(file.path).toBe('temp/1/a_b.png');
    expect(file.uploadComplete()).toBe(true);
  });

  it.each([
    {
      end: 'an answer without a path',
      by: () => answerPolicy().flush('', { status: 204, statusText: 'No Content' }),
    },
    {
      end: 'a refusal of the storage',
      by: () => answerPolicy().flush('', { status: 403, statusText: 'Forbidden' }),
    },
    {
      end: 'a refused policy',
      by: () => server.expectOne(() => true).flush('', { status: 500, statusText: 'Error' }),
    },
    {
      end: 'a lost network',
      by: () => {
        answerPolicy();
        TestBed.inject(TopicBus).publish('event:no_network');
      },
    },
  ])('marks the file after $end, so that it can be sent again', async ({ by }) => {
    by();
    expect(await ending).toBe('abort');
    expect(file.isCanceled()).toBe(true);
    expect(file.uploadComplete()).toBe(false);
  });
});
