import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { HttpTestingController } from '@angular/common/http/testing';
import { provideTestServer } from '../../../testing/server';
import { RichTextEditorDirective } from './redactor';

const VIDEO = '<iframe src="https://videos.example/1?wmode=opaque" allowfullscreen=""></iframe>';
const MARKUP = `<p>old</p>${VIDEO}<script>steal()</script>`;

@Component({
  imports: [RichTextEditorDirective],
  template: `<textarea
    redactor
    id="answer"
    [redactorData]="text()"
    (redactorOnChange)="text.set($event)"
  ></textarea>`,
})
class Form {
  readonly text = signal(MARKUP);
}

const isPolicyRequest = ({ urlWithParams }: { urlWithParams: string }) =>
  urlWithParams.endsWith(
    's3_upload_policy?is_public=true&model_name=assignment&attachment_name=attachment',
  );

async function openForm() {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const fixture = TestBed.createComponent(Form);
  const page = fixture.nativeElement as HTMLElement;
  await fixture.whenStable();
  return {
    fixture,
    page,
    text: fixture.componentInstance.text,
    tool: (name: string) => page.querySelector<HTMLElement>(`[aria-label="editor.${name}"]`),
    policyRequest: () => TestBed.inject(HttpTestingController).expectOne(isPolicyRequest),
  };
}

it('edits text, and offers images unless the school refuses them', async () => {
  const { fixture, page, text, tool, policyRequest } = await openForm();
  expect(tool('image')).toBeNull();
  expect(page.querySelector('.ProseMirror')?.textContent).toBe('old');
  expect(text()).toBe(MARKUP);

  tool('select_all')!.click();
  tool('bold')!.click();
  expect(text()).toBe(`<p><strong>old</strong></p>${VIDEO}`);
  policyRequest().error(new ProgressEvent('error'));
  await fixture.whenStable();
  // iPhones open the file chooser only at the tap itself, not after a request.
  const open = vi.fn();
  page.querySelector('input[type=file]')!.addEventListener('click', open);
  tool('image')!.click();
  expect(open).toHaveBeenCalledOnce();
  tool('undo')!.click();
  expect(text()).toBe(`<p>old</p>${VIDEO}`);
});

it.each([
  { end: 'the end of the word', isCompleted: true, wait: 50 },
  { end: 'five seconds', isCompleted: false, wait: 5000 },
])('adds no image while the keyboard composes a word, until $end', async (rule) => {
  const { fixture, page, text, tool, policyRequest } = await openForm();
  policyRequest().flush({ success: true, policy: {} });
  await fixture.whenStable();
  Object.assign(URL, { createObjectURL: () => 'blob:photo', revokeObjectURL: () => undefined });
  const chooser = page.querySelector<HTMLInputElement>('input[type=file]')!;
  const area = page.querySelector('.ProseMirror')!;
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());

  tool('image')!.click();
  area.dispatchEvent(new CompositionEvent('compositionstart'));
  Object.defineProperty(chooser, 'files', { value: [new File(['photo'], 'photo.png')] });
  chooser.dispatchEvent(new Event('change'));
  if (rule.isCompleted) area.dispatchEvent(new CompositionEvent('compositionend'));
  vi.advanceTimersByTime(rule.wait - 1);
  expect(text()).toBe(MARKUP);
  vi.advanceTimersByTime(1);
  expect(text()).toContain('<img src="blob:photo">');
});
