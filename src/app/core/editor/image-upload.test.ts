import {
  HttpBackend,
  HttpEventType,
  HttpXhrBackend,
  provideHttpClient,
} from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ImageUpload, UploadedImage } from './image-upload';

const policy = {
  upload_url: 'https://storage.example',
  policy_document: 'document',
  upload_signature: 'signed',
  max_file_size: '100',
};

describe('ImageUpload', () => {
  let server: HttpTestingController;
  let image: UploadedImage | undefined;
  let fault: string | undefined;

  beforeEach(() => {
    vi.useFakeTimers({ now: 1000 });
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        { provide: HttpXhrBackend, useExisting: HttpBackend },
      ],
    });
    server = TestBed.inject(HttpTestingController);
    image = fault = undefined;
  });
  afterEach(() => vi.useRealTimers());

  /** Without `isAllowed`, the school accepts no images. */
  function upload({ name = 'sun.png', type = '', size = 10, isAllowed = true } = {}) {
    const file = new File([new Uint8Array(size)], name, { type });
    TestBed.inject(ImageUpload)
      .upload(file, () => undefined)
      .subscribe({
        next: (uploaded) => (image = uploaded),
        error: (error: Error) => (fault = error.message),
      });
    server
      .match((request) => request.url.endsWith('s3_upload_policy'))
      .forEach((request) => request.flush(isAllowed ? { policy } : { success: false }));
  }

  it('uploads the image, registers it and returns the address from the school', () => {
    upload();
    const storing = server.expectOne(policy.upload_url);
    expect((storing.request.body as FormData).get('key')).toMatch(/^temp\/\d+\/1000\.png$/);
    storing.flush('', { status: 201, statusText: 'Created' });
    const registration = server.expectOne((request) =>
      request.url.endsWith('api/redactor/post_upload'),
    );
    expect(registration.request.body).toMatchObject({
      redactor: { images: [{ attachment: { attachment_name: '1000.png', attachment_size: 10 } }] },
    });
    registration.flush({ filelink: '/sun.png', id: 7 });
    expect(image).toEqual({ filelink: '/sun.png', id: 7 });
  });

  it.each([
    { name: 'sun.svg', type: 'image/svg+xml', text: 'editor.not_an_image' },
    { name: 'picture', text: 'editor.not_an_image' },
    { size: 101, text: 'editor.image_too_large' },
    { isAllowed: false, text: 'editor.contact_administrator' },
  ])('sends no image, but says why: %o', ({ text, ...image }) => {
    upload(image);
    server.expectNone(policy.upload_url);
    expect(fault).toBe(text);
  });

  it.each([
    { status: 403, text: 'editor.contact_administrator' },
    { status: 500, text: 'editor.try_later' },
  ])('explains the status $status of the storage', ({ status, text }) => {
    upload();
    server.expectOne(policy.upload_url).flush('', { status, statusText: 'No' });
    expect(fault).toBe(text);
  });

  it('cancels the upload after five seconds without progress', () => {
    upload();
    const request = server.expectOne(policy.upload_url);
    request.event({ type: HttpEventType.UploadProgress, loaded: 1, total: 10 });
    vi.advanceTimersByTime(4999);
    expect(fault).toBeUndefined();
    vi.advanceTimersByTime(1);
    expect(fault).toBe('editor.check_internet');
    expect(request.cancelled).toBe(true);
  });

  it('fails with the reason for which the school refuses the image', () => {
    upload();
    server.expectOne(policy.upload_url).flush('', { status: 201, statusText: 'Created' });
    server
      .expectOne((request) => request.url.endsWith('post_upload'))
      .flush({ error: 'refused', error_message: 'Too many images' });
    expect(fault).toBe('Too many images');
  });
});
