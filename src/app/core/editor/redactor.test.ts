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

it('edits text, and offers images unless the school refuses them', async () => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const fixture = TestBed.createComponent(Form);
  const { text } = fixture.componentInstance;
  const page = fixture.nativeElement as HTMLElement;
  const tool = (name: string) => page.querySelector<HTMLElement>(`[aria-label="editor.${name}"]`);
  const policyRequest = () =>
    TestBed.inject(HttpTestingController).expectOne((request) =>
      request.urlWithParams.endsWith(
        's3_upload_policy?is_public=true&model_name=assignment&attachment_name=attachment',
      ),
    );
  await fixture.whenStable();
  expect(tool('image')).toBeNull();
  expect(page.querySelector('.ProseMirror')?.textContent).toBe('old');
  expect(text()).toBe(MARKUP);

  tool('select_all')!.click();
  tool('bold')!.click();
  expect(text()).toBe(`<p><strong>old</strong></p>${VIDEO}`);
  policyRequest().error(new ProgressEvent('error'));
  await fixture.whenStable();
  // The request for the policy has failed. A tap repeats it, then opens the file chooser.
  const choose = vi.spyOn(HTMLInputElement.prototype, 'click').mockReturnValue();
  tool('image')!.click();
  expect(choose).not.toHaveBeenCalled();
  policyRequest().flush({ success: true, policy: {} });
  expect(choose).toHaveBeenCalledOnce();
  await fixture.whenStable();
  tool('image')!.click();
  expect(choose).toHaveBeenCalledTimes(2);
  tool('undo')!.click();
  expect(text()).toBe(`<p>old</p>${VIDEO}`);
});
