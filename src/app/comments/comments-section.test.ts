import { HttpTestingController, TestRequest } from '@angular/common/http/testing';
import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTestServer } from '../../testing/server';
import { TopicBus } from '../core/bus/topic-bus';
import { CommonService } from '../core/feedback/common.service';
import { CommentsSectionComponent } from './comments-section';

/** A page with two threads; the second can be closed, the first may not know its id yet. */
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
  const asked =
    (section: number, page = 1) =>
    (request: { urlWithParams: string }) =>
      request.urlWithParams.endsWith(`/api/comments?comment_section_id=${section}&page=${page}`);
  const answer = async (request: TestRequest, ...ids: number[]) => {
    request.flush({ success: true, comments: ids.map((id) => record(id)) });
    await fixture.whenStable();
  };
  const shown = () =>
    [...element().querySelectorAll('server-markup')].map((one) => one.textContent);
  const buttons = () =>
    [...element().querySelectorAll('ion-button')].map((one) => one.textContent.trim());
  const box = () => element().querySelector('ion-textarea')!;
  const open = async (...ids: number[]) => {
    fixture.componentInstance.first.set(1);
    await fixture.whenStable();
    await answer(server.expectOne(asked(1)), ...ids);
  };
  const write = async (text: string) => {
    box().dispatchEvent(new CustomEvent('ionInput', { detail: { value: text } }));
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

  it('asks for nothing until its host knows the section', async () => {
    server.expectNone(() => true);
    await open(11, 12);
    expect(shown()).toEqual(['Comment 11', 'Comment 12']);
  });

  it('shows a new comment from the server, and only then empties the box', async () => {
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
    expect(box().value).toBe('a < b\n');

    send();
    server.expectOne({ method: 'POST' }).flush({ success: true });
    await answer(server.expectOne(asked(1)), 12, 11);
    expect(shown()).toEqual(['Comment 12', 'Comment 11']);
    expect(box().value).toBe('');
  });

  it('shows what the user has sent and deleted, also while the list can not be renewed', async () => {
    await open(11, 12);
    const failToRenew = async () => {
      server.expectOne(asked(1)).error(new ProgressEvent('error'));
      await fixture.whenStable();
    };
    const sent = () =>
      [...element().querySelectorAll('sent-comments p')].map((one) => one.textContent);
    for (const text of ['First', 'Second']) {
      await write(text);
      send();
      server.expectOne({ method: 'POST' }).flush({ success: true });
      await failToRenew();
    }
    element().querySelector<HTMLElement>('comment-text ion-button')!.click();
    await fixture.whenStable();
    server.expectOne({ method: 'DELETE' }).flush({ success: true });
    vi.advanceTimersByTime(100);
    await failToRenew();
    expect([box().value, sent(), shown()]).toEqual(['', ['Second', 'First'], ['Comment 12']]);
    section().comments.loadMore();
    await answer(server.expectOne(asked(1, 2)), 10);
    expect([sent(), shown()]).toEqual([
      ['Second', 'First'],
      ['Comment 12', 'Comment 10'],
    ]);
    expect(presentToast).not.toHaveBeenCalled();

    element().querySelector<HTMLElement>('renewal-failed ion-button')!.click();
    await answer(server.expectOne(asked(1)), 14, 13, 12);
    expect([sent(), shown()]).toEqual([[], ['Comment 14', 'Comment 13', 'Comment 12']]);
    expect(element().querySelector('renewal-failed')).toBeNull();
  });

  it('reloads after a change elsewhere, without touching what is being written', async () => {
    await open(11, 12);
    await write('half a sen');
    TestBed.inject(TopicBus).publish('replyChange');
    vi.advanceTimersByTime(100);
    await answer(server.expectOne(asked(1)), 12);
    expect(shown()).toEqual(['Comment 12']);
    expect(box().value).toBe('half a sen');
  });

  it('stops listening alone when another section closes', async () => {
    await open(11);
    fixture.componentInstance.second.set(true);
    await fixture.whenStable();
    await answer(server.expectOne(asked(2)), 21);
    fixture.componentInstance.second.set(false);
    await fixture.whenStable();
    TestBed.inject(TopicBus).publish('replyChange');
    vi.advanceTimersByTime(100);
    server.expectOne(asked(1));
    server.expectNone(asked(2));
  });

  it('lets delete what the server allows, and nothing when it is read-only', async () => {
    await open(11, 12);
    expect(buttons()).toEqual(['comments.delete', 'comments.reply', 'comments.reply']);
    element().querySelector<HTMLElement>('comment-text ion-button')!.click();
    await fixture.whenStable();
    const request = server.expectOne({ method: 'DELETE' });
    expect(request.request.url).toMatch(/api\/comments\/11$/);
    request.flush({ success: true });
    vi.advanceTimersByTime(100);
    await answer(server.expectOne(asked(1)), 13);
    expect(shown()).toEqual(['Comment 13']);

    fixture.componentInstance.isReadOnly.set(true);
    await fixture.whenStable();
    expect(buttons()).toEqual([]);
    server.verify();
  });
});
