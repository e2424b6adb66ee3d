import { HttpTestingController, TestRequest } from '@angular/common/http/testing';
import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTestServer } from '../../testing/server';
import { TopicBus } from '../core/bus/topic-bus';
import { CommonService } from '../core/feedback/common.service';
import { CommentsSectionComponent } from './comments-section';

/** A page with two comment sections. The first one gets its id later, and the second one can be removed. */
@Component({
  imports: [CommentsSectionComponent],
  template: `
    <comments-section [sectionId]="first()" [isReadOnly]="isReadOnly()" />
    @if (second()) {
      <comments-section [sectionId]="2" />
    }
  `,
})
class Host {
  readonly first = signal<number | undefined>(undefined);
  readonly second = signal(false);
  readonly isReadOnly = signal(false);
}

describe('comments-section', () => {
  let fixture: ComponentFixture<Host>;
  let server: HttpTestingController;
  const presentToast = vi.fn();

  const element = () => fixture.nativeElement as HTMLElement;
  const section = () =>
    fixture.debugElement.query(By.directive(CommentsSectionComponent))
      .componentInstance as CommentsSectionComponent;
  const record = (id: number, body = `Comment ${id}`) => ({
    id,
    user: 'Ada',
    created_at: '2026-03-05T09:00:00Z',
    body,
    privileges: id % 2 ? ['destroy'] : [],
  });
  const isRequestFor =
    (section: number, page = 1) =>
    (request: { urlWithParams: string }) =>
      request.urlWithParams.endsWith(`/api/comments?comment_section_id=${section}&page=${page}`);
  const reply = async (request: TestRequest, ...ids: number[]) => {
    request.flush({ success: true, comments: ids.map((id) => record(id)) });
    await fixture.whenStable();
  };
  const shown = () =>
    [...element().querySelectorAll('server-markup')].map((comment) => comment.textContent);
  const buttons = () =>
    [...element().querySelectorAll('ion-button')].map((button) => button.textContent.trim());
  const field = () => element().querySelector('ion-textarea')!;
  const open = async (...ids: number[]) => {
    fixture.componentInstance.first.set(1);
    await fixture.whenStable();
    await reply(server.expectOne(isRequestFor(1)), ...ids);
  };
  const write = async (text: string) => {
    field().dispatchEvent(new CustomEvent('ionInput', { detail: { value: text } }));
    await fixture.whenStable();
  };
  const send = () => element().querySelector<HTMLElement>('comment-box ion-button')!.click();

  beforeEach(async () => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    presentToast.mockClear();
    TestBed.configureTestingModule({
      providers: [
        provideTestServer(),
        provideIonicAngular(),
        {
          provide: CommonService,
          useValue: { presentToast, closeToast: () => {}, confirm: () => Promise.resolve(true) },
        },
      ],
    });
    server = TestBed.inject(HttpTestingController);
    fixture = TestBed.createComponent(Host);
    await fixture.whenStable();
  });
  afterEach(() => vi.useRealTimers());

  it('sends no request until the page knows the id of the section', async () => {
    server.expectNone(() => true);
    await open(11, 12);
    expect(shown()).toEqual(['Comment 11', 'Comment 12']);
  });

  it('shows a new comment and empties the text field only after the server has accepted it', async () => {
    await open(11);
    await write('a < b\n');
    send();
    send();
    const request = server.expectOne({ method: 'POST' });
    expect(request.request.body).toEqual({
      comment: { body: 'a < b\n', is_reply: false, comment_section_id: 1, comment_id: '' },
    });
    request.flush({ success: false, error: 'Not today' });
    await fixture.whenStable();
    expect(presentToast.mock.lastCall?.[0]).toBe('Not today');
    expect(field().value).toBe('a < b\n');

    send();
    server.expectOne({ method: 'POST' }).flush({ success: true });
    await reply(server.expectOne(isRequestFor(1)), 12, 11);
    expect(shown()).toEqual(['Comment 12', 'Comment 11']);
    expect(field().value).toBe('');
  });

  it('shows sent comments and hides deleted ones, even if the reload fails', async () => {
    await open(11, 12);
    const failToReload = async () => {
      server.expectOne(isRequestFor(1)).error(new ProgressEvent('error'));
      await fixture.whenStable();
    };
    const sent = () =>
      [...element().querySelectorAll('sent-comments p')].map((text) => text.textContent);
    for (const text of ['First', 'Second']) {
      await write(text);
      send();
      server.expectOne({ method: 'POST' }).flush({ success: true });
      await failToReload();
    }
    element().querySelector<HTMLElement>('comment-text ion-button')!.click();
    await fixture.whenStable();
    server.expectOne({ method: 'DELETE' }).flush({ success: true });
    vi.advanceTimersByTime(100);
    await failToReload();
    expect([field().value, sent(), shown()]).toEqual(['', ['Second', 'First'], ['Comment 12']]);
    section().comments.loadMore();
    await reply(server.expectOne(isRequestFor(1, 2)), 10);
    expect([sent(), shown()]).toEqual([
      ['Second', 'First'],
      ['Comment 12', 'Comment 10'],
    ]);
    expect(presentToast).not.toHaveBeenCalled();

    element().querySelector<HTMLElement>('renewal-failed ion-button')!.click();
    await reply(server.expectOne(isRequestFor(1)), 14, 13, 12);
    expect([sent(), shown()]).toEqual([[], ['Comment 14', 'Comment 13', 'Comment 12']]);
    expect(element().querySelector('renewal-failed')).toBeNull();
  });

  it('shows a comment whose reply got lost, so that its author can delete it', async () => {
    await open(11);
    await write('Comment 13');
    send();
    server.expectOne({ method: 'POST' }).error(new ProgressEvent('error'));
    await reply(server.expectOne(isRequestFor(1)), 13, 11);
    expect(presentToast.mock.lastCall?.[0]).toBe('toast.may_be_saved');
    expect([field().value, shown()]).toEqual(['Comment 13', ['Comment 13', 'Comment 11']]);
  });

  it('reloads after a change on another page, and keeps the text that the user is writing', async () => {
    await open(11, 12);
    await write('half a sen');
    TestBed.inject(TopicBus).publish('replyChange');
    vi.advanceTimersByTime(100);
    await reply(server.expectOne(isRequestFor(1)), 12);
    expect(shown()).toEqual(['Comment 12']);
    expect(field().value).toBe('half a sen');
  });

  it('reloads only the remaining section after another one was removed', async () => {
    await open(11);
    fixture.componentInstance.second.set(true);
    await fixture.whenStable();
    await reply(server.expectOne(isRequestFor(2)), 21);
    fixture.componentInstance.second.set(false);
    await fixture.whenStable();
    TestBed.inject(TopicBus).publish('replyChange');
    vi.advanceTimersByTime(100);
    server.expectOne(isRequestFor(1));
    server.expectNone(isRequestFor(2));
  });

  it('offers to delete only the comments that the server allows, and none in a read-only section', async () => {
    await open(11, 12);
    expect(buttons()).toEqual(['comments.delete', 'comments.reply', 'comments.reply']);
    element().querySelector<HTMLElement>('comment-text ion-button')!.click();
    await fixture.whenStable();
    const request = server.expectOne({ method: 'DELETE' });
    expect(request.request.url).toMatch(/api\/comments\/11$/);
    request.flush({ success: true });
    vi.advanceTimersByTime(100);
    await reply(server.expectOne(isRequestFor(1)), 13);
    expect(shown()).toEqual(['Comment 13']);

    fixture.componentInstance.isReadOnly.set(true);
    await fixture.whenStable();
    expect(buttons()).toEqual([]);
    server.verify();
  });
});
