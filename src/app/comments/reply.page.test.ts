import { Location } from '@angular/common';
import { HttpTestingController } from '@angular/common/http/testing';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { provideIonicAngular } from '@ionic/angular/provide';
import { identity } from 'rxjs';
import { provideTestServer } from '../../testing/server';
import { TopicBus } from '../core/bus/topic-bus';
import { CommonService } from '../core/feedback/common.service';
import { ReplySectionPage } from './reply.page';

/** Reports each element as visible. */
class Observer {
  constructor(private readonly report: (entries: object[]) => void) {}
  observe(target: Element): void {
    queueMicrotask(() => this.report([{ target, isIntersecting: true }]));
  }
  unobserve(): void {}
  disconnect(): void {}
}

describe('the replies to a comment', () => {
  let fixture: ComponentFixture<ReplySectionPage>;
  let server: HttpTestingController;
  const back = vi.fn();
  const changed = vi.fn();
  const presentToast = vi.fn();

  const record = (id: number) => ({
    id,
    user: 'Ada',
    created_at: '2026-03-05T09:00:00Z',
    body: `Text ${id}`,
    privileges: ['destroy'],
  });
  const element = () => fixture.nativeElement as HTMLElement;
  const shown = () =>
    [...element().querySelectorAll('server-markup')].map((text) => text.textContent);
  const deleteButtons = () => element().querySelectorAll<HTMLElement>('comment-text ion-button');
  const sendReplies = async (...ids: number[]) => {
    const request = await vi.waitFor(() =>
      server.expectOne(({ urlWithParams }) => urlWithParams.endsWith('/api/comments/replies?id=7')),
    );
    request.flush({ success: true, replies: ids.map(record) });
    await fixture.whenStable();
  };

  beforeEach(() => vi.stubGlobal('IntersectionObserver', Observer));
  afterEach(() => vi.unstubAllGlobals());

  const open = async (isReadOnly = false) => {
    const state = { data: record(7), sectionId: 3, isReadOnly };
    TestBed.configureTestingModule({
      providers: [
        provideTestServer(),
        provideIonicAngular(),
        { provide: Location, useValue: { getState: () => state } },
        { provide: NavController, useValue: { navigateBack: back } },
        {
          provide: CommonService,
          useValue: {
            confirm: () => Promise.resolve(true),
            presentToast,
            closeToast: () => {},
            whileLoading: () => identity,
          },
        },
      ],
    });
    vi.resetAllMocks();
    TestBed.inject(TopicBus).on('replyChange').subscribe(changed);
    server = TestBed.inject(HttpTestingController);
    fixture = TestBed.createComponent(ReplySectionPage);
    await sendReplies(71);
  };

  it('adds a reply, and tells the comment section', async () => {
    await open();
    fixture.componentInstance.newReply.set('Mine');
    fixture.componentInstance.addReply();
    const request = server.expectOne({ method: 'POST' });
    expect(request.request.body).toEqual({
      comment: { body: 'Mine', is_reply: true, comment_section_id: 3, comment_id: 7 },
    });
    request.flush({ success: true });
    await sendReplies(71, 72);
    await expect.poll(shown).toEqual(['Text 7', 'Text 71', 'Text 72']);
    expect(changed).toHaveBeenCalledOnce();
  });

  it('loads the replies again after a lost reply, and tells the comment section', async () => {
    await open();
    fixture.componentInstance.newReply.set('Mine');
    fixture.componentInstance.addReply();
    server.expectOne({ method: 'POST' }).error(new ProgressEvent('error'));
    await sendReplies(71, 72);
    await expect.poll(shown).toEqual(['Text 7', 'Text 71', 'Text 72']);
    expect(presentToast.mock.lastCall?.[0]).toBe('toast.may_be_saved');
    expect(fixture.componentInstance.newReply()).toBe('Mine');
    expect(changed).toHaveBeenCalledOnce();
  });

  it('closes the page only after the server has deleted the comment', async () => {
    await open();
    const deletion = async (success: boolean) => {
      deleteButtons()[0].click();
      await Promise.resolve();
      server.expectOne({ method: 'DELETE' }).flush({ success });
    };
    await deletion(false);
    expect(back).not.toHaveBeenCalled();
    await deletion(true);
    expect(changed).toHaveBeenCalledBefore(back);
    expect(changed).toHaveBeenCalledWith(7);
  });

  it('tells the comment section about a deletion, even if the user has already left the page', async () => {
    await open();
    deleteButtons()[0].click();
    await Promise.resolve();
    const request = server.expectOne({ method: 'DELETE' });
    fixture.destroy();
    request.flush({ success: true });
    expect(changed).toHaveBeenCalledOnce();
    expect(back).not.toHaveBeenCalled();
  });

  it('shows only the texts if the section is read-only', async () => {
    await open(true);
    await expect.poll(shown).toEqual(['Text 7', 'Text 71']);
    expect(deleteButtons()).toHaveLength(0);
    expect(element().querySelector('comment-box')).toBeNull();
  });
});
