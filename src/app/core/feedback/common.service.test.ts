/*
 * Runs `CommonService` against in-memory overlays and a fake clock, so that the moments when
 * something opens, changes or closes can be checked exactly. An overlay takes 150 ms to create and
 * another 150 ms to open, which leaves gaps in which a request can end or the user can move on.
 * The tests mostly start an action without awaiting it, advance the clock with `wait`, and compare
 * what is on screen. Clock, overlays and service are new for each test, because the service
 * remembers its messages, its last toast and whether a question is open.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { Subject } from 'rxjs';
import { Texts } from '../texts/texts.service';
import { CommonService } from './common.service';
import { InFlight } from './in-flight';
import { lastInput } from './last-input';

/** Stands in for the overlays of the UI kit, which take a moment to open. */
class Overlays {
  readonly open: { message: string; header?: string; dismiss(): void }[] = [];

  create = async (options: { message: string; header?: string }) => {
    await delay(150);
    let end: (answer: object) => void;
    const dismissed = new Promise<object>((resolve) => (end = resolve));
    const overlay = {
      ...options,
      present: async () => {
        this.open.push(overlay);
        // The overlay is in `open` before this delay, so a test can catch it while it is still
        // opening.
        await delay(150);
      },
      dismiss: (data?: unknown, role?: string) => {
        // Without the check, `indexOf` would give -1 for an overlay that is already closed, and
        // `splice` would remove the last open one instead. The service can dismiss a toast twice:
        // in `closeToast`, and again when the next toast replaces it.
        if (this.open.includes(overlay)) this.open.splice(this.open.indexOf(overlay), 1);
        end({ data, role });
        return Promise.resolve();
      },
      onDidDismiss: () => dismissed,
      remove: () => undefined,
    };
    return overlay;
  };
}
const delay = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

describe('CommonService', () => {
  let loaders: Overlays;
  let toasts: Overlays;
  let alerts: Overlays;
  let common: CommonService;
  const shown = ({ open }: Overlays) => open.map(({ message }) => message);
  // The async variant also runs promise callbacks between the timers. The service needs that,
  // because it sets many timers only after an earlier promise has resolved.
  const wait = (time: number) => vi.advanceTimersByTimeAsync(time);

  beforeEach(() => {
    vi.useFakeTimers();
    loaders = new Overlays();
    toasts = new Overlays();
    alerts = new Overlays();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: 'saved', children: [] }]),
        { provide: LoadingController, useValue: loaders },
        { provide: ToastController, useValue: toasts },
        { provide: AlertController, useValue: alerts },
        { provide: Texts, useValue: { get: (key: string) => key } },
      ],
    });
    common = TestBed.inject(CommonService);
  });
  afterEach(() => vi.useRealTimers());

  describe('the loader', () => {
    it('is shared by all requests, and shows the newest message until the last request has ended', async () => {
      const school = new Subject<void>();
      const news = new Subject<void>();
      school.pipe(common.whileLoading('Loading school')).subscribe({ error: () => undefined });
      await wait(1000);
      news.pipe(common.whileLoading('Loading news')).subscribe();
      await wait(0);
      // The stub of `Texts` returns the key itself, so the tests see the key that the service
      // builds: "Loading news" becomes `loader.loading_news`.
      expect(shown(loaders)).toEqual(['loader.loading_news']);

      school.error('no network');
      await wait(100);
      expect(shown(loaders)).toEqual(['loader.loading_news']);
      news.complete();
      // The loader closes 100 ms after the last request has ended, so at 99 ms it must still be
      // there.
      await wait(99);
      expect(shown(loaders)).toEqual(['loader.loading_news']);
      await wait(1);
      expect(shown(loaders)).toEqual([]);
    });

    it('is created once for requests that start together', async () => {
      // The first change waits 400 ms and only then reads the newest message, which is "Two" by
      // then. The second change runs after it, finds an open loader and just sets the message.
      common.presentLoading('One');
      common.presentLoading('Two');
      await wait(1000);
      expect(shown(loaders)).toEqual(['loader.two']);
    });

    // The service waits until 400 ms, then creates the loader until 550 ms. A request that ends at
    // 390 ms leaves no message to show at 400 ms. One that ends at 500 ms is noticed at 550 ms,
    // and the finished loader is removed without being presented.
    it.each([
      { after: 390, when: 'quickly' },
      { after: 500, when: 'while the loader is created' },
    ])('does not open if its request ends $when', async ({ after }) => {
      const request = new Subject().pipe(common.whileLoading('Loading')).subscribe();
      await wait(after);
      request.unsubscribe();
      await wait(50);
      expect(shown(loaders)).toEqual([]);
    });

    it('closes if its request ends while it opens', async () => {
      const request = new Subject().pipe(common.whileLoading('Loading')).subscribe();
      // The loader appears at 550 ms and is fully open at 700 ms. The request ends at 560 ms and
      // asks for the close at 660 ms, but changes run one after the other, so the loader closes
      // only at 700 ms.
      await wait(560);
      request.unsubscribe();
      await wait(100);
      expect(shown(loaders)).toEqual(['loader.loading']);
      await wait(100);
      expect(shown(loaders)).toEqual([]);
    });

    it('stays open between requests that follow each other', async () => {
      common.presentLoading('First');
      await wait(1000);
      const [loader] = loaders.open;
      // The message is gone at once, but the loader is checked only after 100 ms. "Second" arrives
      // at 50 ms, so that check finds a message again and keeps the loader.
      void common.dismissloading();
      await wait(50);
      common.presentLoading('Second');
      await wait(1000);
      expect(loaders.open).toEqual([loader]);
      expect(loader.message).toBe('loader.second');
    });

    it('closes when the next page opens, but not when its own page has opened', async () => {
      const router = TestBed.inject(Router);
      // Not awaited yet, so that the request starts during this navigation. The loader ignores the
      // end of the navigation with that id and closes at the end of the next one.
      const opening = router.navigateByUrl('/saved');
      new Subject().pipe(common.whileLoading('Loading')).subscribe();
      await wait(1000);
      await opening;
      expect(shown(loaders)).toEqual(['loader.loading']);
      await router.navigateByUrl('/');
      await wait(100);
      expect(shown(loaders)).toEqual([]);
    });

    it('works again after a loader failed to open', async () => {
      vi.spyOn(console, 'error').mockReturnValueOnce();
      vi.spyOn(loaders, 'create').mockRejectedValueOnce(new Error('no room'));
      common.presentLoading('Lost');
      await wait(1000);
      void common.dismissloading();
      await wait(1000);
      common.presentLoading('Next');
      await wait(1000);
      expect(shown(loaders)).toEqual(['loader.next']);
      void common.dismissloading();
      await wait(1000);
      expect(shown(loaders)).toEqual([]);
    });
  });

  it('shows the same toast once if several requests fail together, and only one toast at a time', async () => {
    const create = vi.spyOn(toasts, 'create');
    const showToast = (key: string) => void common.presentToast(key, 4000);
    showToast('toast.failed');
    showToast('toast.failed');
    await wait(1000);
    showToast('toast.copied');
    await wait(1000);
    expect(shown(toasts)).toEqual(['toast.copied']);
    // Only the latest text is compared. "toast.copied" came in between, so this is the third toast
    // created, after the second call was dropped as a repeat.
    showToast('toast.failed');
    await wait(1000);
    expect(create).toHaveBeenCalledTimes(3);
  });

  it('closes a toast on request, and can then show the same text again', async () => {
    void common.presentToast('toast.failed', 4000);
    await wait(500);
    // Only 500 ms have passed, so the same text would count as a repeat if closing didn't also
    // clear the remembered message.
    common.closeToast();
    expect(shown(toasts)).toEqual([]);
    void common.presentToast('toast.failed', 4000);
    await wait(500);
    expect(shown(toasts)).toEqual(['toast.failed']);
  });

  it('lists the reasons of the server in an alert', async () => {
    void common.presentAlert('Error', 'Not now.', ['Too late', 'No days left']);
    void common.presentAlert('Error', undefined, null);
    await wait(1000);
    expect(shown(alerts)).toEqual(['Not now.\n• Too late\n• No days left', '']);
  });

  it('opens a question only once for several taps', async () => {
    const question = { header: 'Sure?', message: '', confirm: 'Yes', cancel: 'No' };
    void common.confirm(question);
    // The first call marks a question as open before it awaits anything. This one therefore gets
    // its answer without the clock moving.
    expect(await common.confirm(question)).toBe(false);
    await wait(1000);
    expect(alerts.open).toHaveLength(1);
  });

  describe('before the user leaves a form that is being sent', () => {
    const questions = () => alerts.open.map(({ header }) => header);
    let isChanged: boolean;
    let answer: (isAccepted: boolean) => void;
    let mayLeave: Promise<boolean>;

    const send = () => {
      isChanged = true;
      const outcome = new Promise<boolean>((resolve) => (answer = resolve));
      TestBed.inject(InFlight).add(outcome);
      void outcome.then((isAccepted) => (isChanged = !isAccepted));
    };
    const leave = async () => {
      // Kept as a promise, because awaiting it here would block: it can depend on timers that only
      // `wait` advances.
      mayLeave = common.mayDiscard(() => isChanged);
      await wait(900);
    };

    it('asks nothing if the reply arrives within a second', async () => {
      send();
      await leave();
      expect(questions()).toEqual([]);
      answer(true);
      await wait(1000);
      expect(questions()).toEqual([]);
      expect(await mayLeave).toBe(true);
    });

    // The question is requested at 1000 ms, and the reply closes it without a button. `whenSent`
    // then goes by the outcome: success leaves, failure stays.
    it.each([
      { isAccepted: true, then: 'leaves the page' },
      { isAccepted: false, then: 'stays with the text' },
    ])('asks after a second, and $then if the reply arrives', async ({ isAccepted }) => {
      send();
      await leave();
      await wait(1000);
      expect(questions()).toEqual(['alert.still_being_sent']);
      answer(isAccepted);
      await wait(1000);
      expect(questions()).toEqual([]);
      expect(await mayLeave).toBe(isAccepted);
    });

    it('asks at once about text that was typed after sending', async () => {
      send();
      lastInput.typedAt = performance.now() + 10;
      await leave();
      // `lastInput` is shared by the whole module, so a changed time would carry over into the
      // next tests.
      lastInput.typedAt = -Infinity;
      expect(questions()).toEqual(['alert.discard_changes']);
    });

    it('does not wait for a request of another page', async () => {
      send();
      await TestBed.inject(Router).navigateByUrl('/saved');
      await leave();
      expect(questions()).toEqual(['alert.discard_changes']);
    });

    it('asks nothing if the page closes itself after saving', async () => {
      send();
      await leave();
      answer(true);
      void TestBed.inject(Router).navigateByUrl('/saved');
      isChanged = true;
      await wait(1000);
      expect(questions()).toEqual([]);
      expect(await mayLeave).toBe(true);
    });

    // The reply is a failure and another navigation has begun, so `whenSent` returns "stay".
    // Without the navigation, it would return "ask", as the input is still unsaved.
    it('keeps the text if another page opens and sending fails', async () => {
      send();
      await leave();
      void TestBed.inject(Router).navigateByUrl('/saved');
      answer(false);
      await wait(1000);
      expect(await mayLeave).toBe(false);
    });
  });

  it('can ask again after a question failed to open', async () => {
    const question = { header: 'Sure?', message: '', confirm: 'Yes', cancel: 'No' };
    // The failure must also release the mark for an open question. Otherwise the next `confirm`
    // would return false without opening anything.
    vi.spyOn(alerts, 'create').mockRejectedValueOnce(new Error('no code'));
    await expect(common.confirm(question)).rejects.toThrow('no code');
    void common.confirm(question);
    await wait(1000);
    expect(alerts.open).toHaveLength(1);
  });
});
