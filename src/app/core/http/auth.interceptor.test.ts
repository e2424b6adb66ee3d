import { HttpClient, HttpEventType } from '@angular/common/http';
import { HttpTestingController, TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { AppSettings } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';
import { provideTestServer } from '../../../testing/server';
import { VoblyAuthProvider } from '../user/vobly-auth.provider';
import { REQUEST_TIMEOUT } from './auth.interceptor';
import { Outdated } from './reply';
import { sentBy } from './sender';

const ACCEPT = 'application/json; version=1;';
const LEARNING = 'https://learn.example/';

describe('AuthInterceptor', () => {
  let http: HttpClient;
  let server: HttpTestingController;
  let store: PersistentStore;

  beforeEach(async () => {
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [provideTestServer()],
    });
    http = TestBed.inject(HttpClient);
    server = TestBed.inject(HttpTestingController);
    store = TestBed.inject(PersistentStore);
    await store.ready;
  });

  afterEach(() => (AppSettings.SCHOOL_IDENTITY = 'riverside'));

  const headersOf = ({ request }: TestRequest) =>
    Object.fromEntries(request.headers.keys().map((name) => [name, request.headers.get(name)]));
  const school = (path: string) => `${AppSettings.APP_API_URL}api/${path}`;

  const signedIn = {
    Authorization: 'Bearer token=abc;student_id=7;',
    'X-Client': 'identity=riverside;',
    'Content-Type': 'application/json',
    Accept: ACCEPT,
  };
  const signedOut = { 'X-Client': 'identity=riverside;', Accept: ACCEPT };
  const directory = {
    Authorization: `Bearer ${AppSettings.DIRECTORY_APP_TOKEN}`,
    'X-Client': `identity=${AppSettings.SCHOOL_GROUP_IDENTITY};`,
    Accept: ACCEPT,
  };

  it.each([
    { from: 'a user', token: 'abc;student_id=7', url: school('news.json'), headers: signedIn },
    { from: 'no user', token: undefined, url: school('news.json'), headers: signedOut },
    { from: 'an empty token', token: '', url: school('news.json'), headers: signedOut },
    {
      from: 'a user',
      token: 'abc;student_id=7',
      url: school('schools/search?key=a'),
      headers: directory,
    },
    {
      from: 'no user',
      token: undefined,
      url: school('locales/available_languages'),
      headers: directory,
    },
    { from: 'a user', token: 'abc;student_id=7', url: './assets/i18n/en.json', headers: signedIn },
  ])('sends the headers that the server of $url expects, for $from', ({ token, url, headers }) => {
    store.set('accesstoken', token);
    http.get(url, { headers: { 'X-Own': 'stays', Accept: 'text/html' } }).subscribe();
    expect(headersOf(server.expectOne(url))).toEqual({ ...headers, 'X-Own': 'stays' });
  });

  it('removes the headers that a service has set for an upload, and lets the browser set the type', () => {
    store.set('accesstoken', 'abc');
    http.post(school('upload'), new FormData(), { headers: { 'X-Own': 'goes' } }).subscribe();
    expect(headersOf(server.expectOne(school('upload')))).toEqual({
      Authorization: 'Bearer token=abc;',
      'X-Client': 'identity=riverside;',
      Accept: ACCEPT,
    });
  });

  it('cancels an upload after a minute without progress', () => {
    vi.useFakeTimers();
    const seen = { next: vi.fn(), error: vi.fn() };
    http.post(school('upload'), new FormData()).subscribe(seen);
    const upload = server.expectOne(school('upload'));
    for (const loaded of [1, 2, 3]) {
      vi.advanceTimersByTime(REQUEST_TIMEOUT - 1);
      upload.event({ type: HttpEventType.UploadProgress, loaded, total: 9 });
    }
    expect(seen.error).not.toHaveBeenCalled();
    vi.advanceTimersByTime(REQUEST_TIMEOUT);
    expect(seen.error).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ status: 0 }));
    expect(seen.next).not.toHaveBeenCalled();
    expect(upload.cancelled).toBe(true);
    vi.useRealTimers();
  });

  it('sends a request for another account with `sentBy`', () => {
    store.set('accesstoken', 'abc');
    const context = sentBy({ identity: 'hilltop', token: 'xyz' });
    http.delete(school('app_tokens/5'), { context }).subscribe();
    expect(headersOf(server.expectOne(school('app_tokens/5')))).toMatchObject({
      Authorization: 'Bearer token=xyz;',
      'X-Client': 'identity=hilltop;',
    });
  });

  it('sends the token that was valid when the request started', () => {
    store.set('accesstoken', 'abc');
    http.get(school('news.json')).subscribe({ error: () => undefined });
    store.remove('accesstoken');
    expect(headersOf(server.expectOne(school('news.json')))).toMatchObject({
      Authorization: 'Bearer token=abc;',
    });
  });

  describe('a reply', () => {
    const leaveAccount = () => store.set('accesstoken', 'other');
    const leaveSchool = () => (AppSettings.SCHOOL_IDENTITY = 'hilltop');
    const signIn = () => store.set('accesstoken', 'abc');

    it.each([
      { when: 'after a change of account', token: 'abc', change: leaveAccount, arrives: false },
      { when: 'after a change of school', token: undefined, change: leaveSchool, arrives: false },
      {
        when: 'after a change of school, to a request without the user’s token',
        token: 'abc',
        context: sentBy({ identity: 'riverside', token: null }),
        change: leaveSchool,
        arrives: false,
      },
      {
        when: 'after a sign-in, to a request without a user',
        token: undefined,
        change: signIn,
        arrives: true,
      },
    ])('$when reaches the page: $arrives', ({ token, context, change, arrives }) => {
      store.set('accesstoken', token);
      const seen = { next: vi.fn(), error: vi.fn() };
      for (const path of ['fine', 'forbidden']) http.get(school(path), { context }).subscribe(seen);
      change();
      server.expectOne(school('fine')).flush({});
      server.expectOne(school('forbidden')).flush({}, { status: 403, statusText: 'Forbidden' });
      expect(seen.next).toHaveBeenCalledTimes(arrives ? 1 : 0);
      for (const [error] of seen.error.mock.calls) expect(error instanceof Outdated).toBe(!arrives);
    });
  });

  describe('for the learning service', () => {
    const refuse = (request: TestRequest) =>
      request.flush({}, { status: 401, statusText: 'Unauthorized' });
    const ask = (path: string) => {
      http.get(LEARNING + path).subscribe({ error: () => undefined });
      return server.expectOne(LEARNING + path);
    };
    const renewal = `${LEARNING}api/v3/oauth/token?format=json`;

    beforeEach(() => {
      vi.useFakeTimers();
      localStorage.setItem('vobly_learn_url', LEARNING);
      localStorage.setItem('vobly_clientId', 'client');
      store.set('accesstoken', 'abc');
      store.set('mobiletoken_vobly', 'mobile');
      store.set('vobly_token', 'learner');
      store.set('vobly_refresh_token', 'again');
      TestBed.inject(VoblyAuthProvider);
    });
    afterEach(() => vi.useRealTimers());

    it('sends the learner’s token, or the app’s own if there is none', () => {
      expect(headersOf(ask('courses'))).toEqual({
        Authorization: 'Bearer learner',
        ClientId: 'client',
        'X-CSRF-TOKEN': 'client',
        'Content-Type': ACCEPT,
        Accept: ACCEPT,
      });
      store.remove('vobly_token');
      expect(headersOf(ask('me'))).toEqual({
        MobileToken: 'mobile',
        AppToken: 'mobile',
        ClientId: 'client',
        'X-CSRF-TOKEN': 'client',
        'Content-Type': 'application/json; charset=utf-8',
        Accept: ACCEPT,
      });
    });

    it.each(['https://learn.example.evil/', `https://evil.example/?next=${LEARNING}`])(
      'sends no token to %s',
      (url) => {
        localStorage.setItem('vobly_learn_url', 'https://learn.example');
        http.get(url).subscribe();
        expect(JSON.stringify(headersOf(server.expectOne(url)))).not.toMatch(/learner|client/);
      },
    );

    it('renews a refused token once, after half a second', () => {
      const requests = [ask('courses'), ask('me')];
      requests.forEach(refuse);
      vi.advanceTimersByTime(499);
      server.expectNone(renewal);
      vi.advanceTimersByTime(1);
      const request = server.expectOne(renewal);
      expect(request.request.body).toEqual({ grant_type: 'refresh_token', refresh_token: 'again' });
      request.flush({ access_token: 'fresh', refresh_token: 'and again' });
      expect(store.get('vobly_token')).toBe('fresh');
      expect(store.get('vobly_refresh_token')).toBe('and again');
      vi.advanceTimersByTime(1000);
      server.expectNone(renewal);
    });

    it('does not store a renewed token after a change of account', () => {
      refuse(ask('courses'));
      vi.advanceTimersByTime(500);
      store.set('accesstoken', 'other');
      server.expectOne(renewal).flush({ access_token: 'fresh', refresh_token: 'and again' });
      expect(store.get('vobly_token')).toBeUndefined();
    });

    it('keeps a token that is newer than the refused request', () => {
      const request = ask('courses');
      store.set('vobly_token', 'fresh');
      refuse(request);
      expect(store.get('vobly_token')).toBe('fresh');
    });

    it('keeps its token if the school refuses a request', () => {
      http.get(school('news.json')).subscribe({ error: () => undefined });
      refuse(server.expectOne(school('news.json')));
      expect(store.get('vobly_token')).toBe('learner');
    });
  });
});
