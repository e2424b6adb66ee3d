/*
 * Runs `AttachmentField` with a replaced file picker and answers its HTTP requests by hand. The
 * first change detection asks the server for the policy, which decides whether the school takes
 * files. A chosen file then replaces its placeholder in `files`, and its upload asks for a policy
 * again before it sends the file to `upload_url`. Each reply has to be flushed before the next
 * request exists, so the tests keep this order and poll with `vi.waitFor` where a request comes
 * later.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { CommonService } from '../feedback/common.service';
import { FileSources } from '../platform/file-sources';
import { allUploaded, AttachmentField } from './attachment-field';

const NAME = 'واجب الرياضيات.pdf';
const POLICY = { success: true, policy: { upload_url: 'https://storage.example' } };

it('uploads attached files, retries failed uploads, and cancels the upload of a removed file', async () => {
  const read = vi.fn(() => Promise.resolve(new Blob(['pdf'])));
  const file = { name: NAME, type: 'application/pdf', size: 3, read };
  TestBed.configureTestingModule({
    providers: [
      provideTestServer(),
      { provide: FileSources, useValue: { pickDocument: () => Promise.resolve(file) } },
    ],
  });
  const fixture = TestBed.createComponent(AttachmentField);
  const { files } = fixture.componentInstance;
  const server = TestBed.inject(HttpTestingController);
  const field = fixture.nativeElement as HTMLElement;
  const find = (selector: string) => field.querySelector<HTMLElement>(selector);
  // `expectOne` throws unless exactly one open request matches. Within `vi.waitFor` this means
  // trying again until the component has sent the request.
  const givePolicy = () => server.expectOne(({ url }) => url.includes('policy')).flush(POLICY);
  const tap = async (selector: string) => {
    (await vi.waitUntil(() => find(selector))).click();
    await fixture.whenStable();
  };

  fixture.detectChanges();
  // The space is reserved until the school has answered.
  expect([field.hidden, field.style.visibility]).toEqual([false, 'hidden']);
  // A failed request is not a refusal, so the element must stay visible, and the next tap on the
  // button has to ask again.
  server.expectOne(({ url }) => url.includes('policy')).error(new ProgressEvent('error'));
  await fixture.whenStable();
  // The school has not refused files.
  expect([field.hidden, field.style.visibility]).toEqual([false, '']);

  await tap('ion-button');
  givePolicy();
  // The chip cuts this name of 18 characters before the second word: `nameParts` gives a start of
  // 5 and an end of 13. The text must still read as the whole name, with the space turned into an
  // underscore.
  await vi.waitFor(() => expect(find('.name')?.textContent.trim()).toBe('واجب_الرياضيات.pdf'));
  await vi.waitFor(givePolicy);
  server.expectOne('https://storage.example').error(new ProgressEvent('error'));
  // The failed file stays in the list with its chip, so the form remains blocked until the user
  // retries or removes it.
  expect(allUploaded(files())).toBe(false);

  await tap('[aria-label="attachment.retry"]');
  await vi.waitFor(givePolicy);
  // The `Key` in the storage's XML reply becomes the `attachment_path` that the form sends.
  server.expectOne('https://storage.example').flush('<Post><Key>temp/1/a.pdf</Key></Post>');
  await vi.waitFor(() => expect(allUploaded(files())).toBe(true));
  expect(files()[0].record.attachment_path).toBe('temp/1/a.pdf');

  await tap('[aria-label="attachment.remove"]');
  expect([files(), find('attachment-chip')]).toEqual([[], null]);

  await tap('ion-button');
  await vi.waitFor(givePolicy);
  // Taken before the removal, because the test then reads from this request that `removed` has
  // cancelled it.
  const upload = server.expectOne('https://storage.example');
  await tap('[aria-label="attachment.remove"]');
  expect(upload.cancelled).toBe(true);
});

it('lets the form wait for a file that the phone still fetches, until the user cancels or removes it', async () => {
  const file = {
    name: 'a.pdf',
    type: 'application/pdf',
    size: 3,
    read: () => Promise.resolve(new Blob(['pdf'])),
  };
  const pickDocument = vi.fn<() => Promise<typeof file | undefined>>();
  TestBed.configureTestingModule({
    providers: [provideTestServer(), { provide: FileSources, useValue: { pickDocument } }],
  });
  const fixture = TestBed.createComponent(AttachmentField);
  const { componentInstance: field } = fixture;
  const server = TestBed.inject(HttpTestingController);
  fixture.detectChanges();
  server.expectOne({ method: 'GET' }).flush(POLICY);
  /** Opens the file chooser. The returned function closes it, with the file or without one. */
  const choose = async () => {
    // The `Promise` constructor runs its callback at once, so `handOver` is set before `attach()`
    // asks for a file.
    let handOver!: (picked?: typeof file) => void;
    pickDocument.mockReturnValueOnce(new Promise((resolve) => (handOver = resolve)));
    // Not awaited here: `attach()` ends only after `handOver` has been called.
    const chosen = field.attach();
    await fixture.whenStable();
    expect([allUploaded(field.files()), field.mayAttach()]).toEqual([false, false]);
    return async (picked?: typeof file) => {
      handOver(picked);
      await chosen;
    };
  };

  // Without a file, `attach()` returns early, and its `finally` takes the placeholder out again.
  const cancel = await choose();
  await cancel();
  expect([field.files(), field.mayAttach()]).toEqual([[], true]);

  const handOverLate = await choose();
  (fixture.nativeElement as HTMLElement)
    .querySelector<HTMLElement>('[aria-label="attachment.remove"]')!
    .click();
  // The button works again at once, although the first chooser is still open. Its late file is
  // dropped, because the placeholder is no longer in `files`.
  expect(field.mayAttach()).toBe(true);
  await handOverLate(file);
  expect(field.files()).toEqual([]);

  // A draft can keep the files after the form has closed. The missing file then counts as failed.
  const handOverAfterClosing = await choose();
  // Read before `destroy()`, which marks these same objects as canceled.
  const draft = field.files();
  fixture.destroy();
  await handOverAfterClosing(file);
  expect(draft.map((file) => file.isCanceled())).toEqual([true]);
  // Neither the late file nor the one after closing may have started an upload, which would show
  // here as an open request.
  server.verify();
});

it.each([
  { answer: 'no answer', hidden: false, toasts: 1 },
  { answer: { success: false }, hidden: true, toasts: 0 },
])('repeats a failed request at the next tap: $answer', async ({ answer, hidden, toasts }) => {
  const pickDocument = vi.fn();
  const presentToast = vi.fn(() => Promise.resolve());
  TestBed.configureTestingModule({
    providers: [
      provideTestServer(),
      { provide: CommonService, useValue: { presentToast } },
      { provide: FileSources, useValue: { pickDocument } },
    ],
  });
  const fixture = TestBed.createComponent(AttachmentField);
  const asked = () => TestBed.inject(HttpTestingController).expectOne({ method: 'GET' });
  fixture.detectChanges();
  asked().error(new ProgressEvent('error'));
  await fixture.whenStable();

  // Not awaited yet, because `attach()` waits for the reply that the next lines give. Without a
  // reply it shows a toast; after a refusal it ends silently and the element hides. The chooser
  // opens in neither case.
  const tap = fixture.componentInstance.attach();
  if (typeof answer === 'string') asked().error(new ProgressEvent('error'));
  else asked().flush(answer);
  await tap;
  await fixture.whenStable();
  expect((fixture.nativeElement as HTMLElement).hidden).toBe(hidden);
  expect(presentToast).toHaveBeenCalledTimes(toasts);
  expect(pickDocument).not.toHaveBeenCalled();
});

it.each([
  { file: { type: 'application/zip', size: 3 }, toast: 'errors.unsupported_file' },
  { file: { type: 'application/pdf', size: 6_000_000 }, toast: 'errors.file_size' },
  {
    file: {
      name: 'a.pdf',
      type: 'application/pdf',
      size: 0,
      // The stated size is 0 but the content has 6,000,000 bytes, so the limit must also hold for
      // what was really read.
      read: () => Promise.resolve(new Blob(['x'.repeat(6_000_000)])),
    },
    toast: 'errors.file_size',
  },
  { file: undefined, toast: 'errors.error' },
])('shows $toast for $file', async ({ file, toast }) => {
  const presentToast = vi.fn(() => Promise.resolve());
  // The message `No picker` has no entry in `FAULT_TEXTS`, which leads to the general
  // `errors.error`.
  const pickDocument = () =>
    file ? Promise.resolve(file) : Promise.reject(new Error('No picker'));
  TestBed.configureTestingModule({
    providers: [
      provideTestServer(),
      { provide: CommonService, useValue: { presentToast } },
      { provide: FileSources, useValue: { pickDocument } },
    ],
  });
  const fixture = TestBed.createComponent(AttachmentField);
  fixture.detectChanges();
  TestBed.inject(HttpTestingController).expectOne({ method: 'GET' }).flush(POLICY);
  (fixture.nativeElement as HTMLElement).querySelector('ion-button')!.click();
  await vi.waitFor(() => expect(presentToast).toHaveBeenCalledWith(toast, 2000));
  expect(fixture.componentInstance.files()).toEqual([]);
});

it('counts the files on the server, and marks those that the user removes', async () => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const fixture = TestBed.createComponent(AttachmentField);
  const { componentInstance: field, componentRef } = fixture;
  const page = fixture.nativeElement as HTMLElement;
  // Two files reach the limit of 2, and 600 + 600 = 1200 bytes exceed 1000, so both messages
  // appear. After one removal, 1 file and 600 bytes remain, and both vanish.
  componentRef.setInput('most', 2);
  componentRef.setInput('largestTotal', 1000);
  field.stored.set([
    { id: 1, attachment_name: 'plan.pdf', attachment_size: 600 },
    { id: 2, attachment_name: 'map.png', attachment_size: 600 },
  ]);
  fixture.detectChanges();
  // The user can see and remove the files before the school's reply arrives.
  expect(page.hidden).toBe(false);
  TestBed.inject(HttpTestingController).expectOne({ method: 'GET' }).flush(POLICY);
  await fixture.whenStable();
  expect(page.textContent).toMatch(/attachment.too_large.*attachment.full/s);
  expect(field.mayAttach()).toBe(false);

  page.querySelector<HTMLElement>('[aria-label="attachment.remove"]')!.click();
  await fixture.whenStable();
  // The removed file keeps its entry, since the form needs its `id` with `_destroy` to tell the
  // server.
  expect(field.stored().map(({ id, _destroy }) => [id, _destroy])).toEqual([
    [1, true],
    [2, undefined],
  ]);
  expect(page.textContent).toContain('map.png');
  expect(page.textContent).not.toMatch(/plan.pdf|attachment.too_large|attachment.full/);
  expect(field.mayAttach()).toBe(true);
});
