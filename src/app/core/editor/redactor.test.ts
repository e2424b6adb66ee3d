import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { HttpTestingController } from '@angular/common/http/testing';
import { provideTestServer } from '../../../testing/server';
import { RichTextEditorDirective } from './redactor';
// Ahead of the test, which would wait for it.
import './rich-text-editor';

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
  readonly text = signal('');
}

function open(answer: { policy: object } | undefined, text: string) {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const fixture = TestBed.createComponent(Form);
  fixture.detectChanges();
  const form = fixture.componentInstance;
  // The record that is edited may come after the form.
  form.text.set(text);
  fixture.detectChanges();
  const policy = TestBed.inject(HttpTestingController).expectOne((request) =>
    request.urlWithParams.endsWith(
      's3_upload_policy?is_public=true&model_name=assignment&attachment_name=attachment',
    ),
  );
  if (answer) policy.flush(answer);
  else policy.flush('', { status: 500, statusText: 'Error' });
  const page = fixture.nativeElement as HTMLElement;
  return { form, page, textArea: page.querySelector('textarea')! };
}

it('edits the text that stands when the school answers', async () => {
  const { form, page, textArea } = open({ policy: {} }, '<p>old</p><script>steal()</script>');
  const tool = (name: string) =>
    page.querySelector<HTMLElement>(`[aria-label="editor.${name}"]`)!.click();
  // The editor's own code comes first, which takes a while on a busy machine.
  const editing = () => expect(page.querySelector('.ProseMirror')?.textContent).toBe('old');
  await vi.waitFor(editing, { timeout: 20_000 });
  expect([textArea.hidden, form.text()]).toEqual([true, '<p>old</p><script>steal()</script>']);

  tool('select_all');
  tool('bold');
  expect(form.text()).toBe('<p><strong>old</strong></p>');
  tool('undo');
  expect(form.text()).toBe('<p>old</p>');
}, 30_000);

it.each([
  { before: '', typed: '1 < 2\nand 3', sent: '1 &lt; 2<br>and 3' },
  { before: '<p>old</p>', typed: '<p>new</p>', sent: '<p>new</p>' },
])('takes "$typed" in a plain text area when there is no policy', ({ before, typed, sent }) => {
  const { form, textArea } = open(undefined, before);
  expect([textArea.value, textArea.disabled]).toEqual([before, false]);
  textArea.value = typed;
  textArea.dispatchEvent(new Event('input'));
  expect(form.text()).toBe(sent);
});
