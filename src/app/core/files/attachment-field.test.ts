import { HttpBackend, HttpXhrBackend } from '@angular/common/http';
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { provideTestServer } from '../../../testing/server';
import { FileSources } from '../platform/file-sources';
import { allUploaded, AttachmentField } from './attachment-field';

const NAME = 'واجب الرياضيات.pdf';
const POLICY = { success: true, policy: { upload_url: 'https://storage.example' } };

it('uploads what is attached, again when that failed, and drops what is removed', async () => {
  const file = { name: NAME, type: 'application/pdf', size: 3, content: new Blob(['pdf']) };
  TestBed.configureTestingModule({
    providers: [
      provideTestServer(),
      provideTranslateService(),
      { provide: HttpXhrBackend, useExisting: HttpBackend },
      { provide: FileSources, useValue: { pickDocument: () => Promise.resolve(file) } },
    ],
  });
  const fixture = TestBed.createComponent(AttachmentField);
  const { files } = fixture.componentInstance;
  const server = TestBed.inject(HttpTestingController);
  const field = fixture.nativeElement as HTMLElement;
  const find = (selector: string) => field.querySelector<HTMLElement>(selector);
  const givePolicy = () => server.expectOne(({ url }) => url.includes('policy')).flush(POLICY);
  const tap = async (selector: string) => {
    (await vi.waitUntil(() => find(selector))).click();
    await fixture.whenStable();
  };

  fixture.detectChanges();
  expect(find('ion-button')!.hidden).toBe(true);
  givePolicy();
  await fixture.whenStable();
  expect(find('ion-button')!.hidden).toBe(false);

  await tap('ion-button');
  expect(find('.name')!.textContent.trim()).toBe('واجب_الرياضيات.pdf');
  givePolicy();
  server.expectOne('https://storage.example').error(new ProgressEvent('error'));
  expect(allUploaded(files())).toBe(false);

  await tap('[aria-label="attachment.retry"]');
  givePolicy();
  server.expectOne('https://storage.example').flush('<Post><Key>temp/1/a.pdf</Key></Post>');
  await vi.waitFor(() => expect(allUploaded(files())).toBe(true));
  expect(files()[0].record.attachment_path).toBe('temp/1/a.pdf');

  await tap('[aria-label="attachment.remove"]');
  expect([files(), find('attachment-chip')]).toEqual([[], null]);
});
