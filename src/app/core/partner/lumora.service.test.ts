import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { CommonService } from '../feedback/common.service';
import { Outside } from '../platform/outside';
import { UserService } from '../user/user.service';
import { LumoraService } from './lumora.service';

const tokens = { AccessTokenEncrypted: 'a+b/c=', AccessTokenSignature: 'signed' };

function start({ role = 'employee', masterId = '7' } = {}) {
  const openInBrowser = vi.fn((_: string) => Promise.resolve(true));
  const presentToast = vi.fn(() => Promise.resolve());
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: Outside, useValue: { openInBrowser } },
      {
        provide: CommonService,
        useValue: { presentToast, whileLoading: () => (request: unknown) => request },
      },
      {
        provide: UserService,
        useValue: {
          getMasterUserId: () => masterId,
          getRole: () => role,
          getUserId: () => 42,
        },
      },
    ],
  });
  const server = TestBed.inject(HttpTestingController);
  const tokenRequest = () =>
    vi.waitFor(() => server.expectOne('/local/partner/api/v1/auths/getToken'), { interval: 1 });
  return {
    lumora: TestBed.inject(LumoraService),
    openInBrowser,
    presentToast,
    server,
    tokenRequest,
  };
}

it.each([
  {
    target: { Action: 'tWebView', urlPath: '/v1/class?a=b&c', ExtBatchID: 11 },
    data: { ...tokens, Action: 'tWebView', urlPath: '/v1/class?a=b&c', ExtBatchID: 11 },
  },
  {
    target: { Action: 'myschool', AccessTokenSignature: 'mine' },
    data: { AccessTokenEncrypted: 'a+b/c=', AccessTokenSignature: 'mine', Action: 'myschool' },
  },
])('opens the partner once, with the tokens and $target', async ({ target, data }) => {
  const { lumora, openInBrowser, tokenRequest } = start();
  const done = lumora.navigateToLumora(target);
  void lumora.navigateToLumora(target);
  (await tokenRequest()).flush({ data: { Status: 'SUCCESS', ...tokens } });
  await done;
  const address = new URL(openInBrowser.mock.calls[0][0], 'https://app.example');
  expect(address.pathname).toBe('/local/partner/v1/applinks');
  expect(address.searchParams.get('data')).toBe(JSON.stringify(data));
});

it.each([
  { role: 'employee', body: { user_id: '7' } },
  { role: 'student', body: { user_id: '7' } },
  { role: 'guardian', body: { user_id: '7', student_id: 42 } },
])('sends the ids of a $role to the partner', async ({ role, body }) => {
  const { lumora, server, tokenRequest } = start({ role });
  void lumora.navigateToLumora({ Action: 'myschool' });
  expect((await tokenRequest()).request.body).toEqual(body);

  lumora.getTodoList().subscribe();
  const query = Object.entries(body)
    .map((entry) => entry.join('='))
    .join('&');
  await vi.waitFor(() => server.expectOne(`/local/partner/api/v1/auths/todoApi?${query}`), {
    interval: 1,
  });
});

it.each([{ data: { Status: 'FAILED', ...tokens } }, {}])(
  'shows a toast if the partner replies %j',
  async (reply) => {
    const { lumora, openInBrowser, presentToast, tokenRequest } = start();
    const done = lumora.navigateToLumora({ Action: 'myschool' });
    (await tokenRequest()).flush(reply);
    await done;
    expect(openInBrowser).not.toHaveBeenCalled();
    expect(presentToast).toHaveBeenCalledWith('toast.error_try_again_later', 2000);
  },
);

it.each([
  { masterId: '', target: { Action: 'myschool' }, when: 'nobody is signed in' },
  { masterId: '7', target: '' as const, when: 'the link has no target' },
])('sends no request if $when', async ({ masterId, target }) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { lumora, presentToast, server } = start({ masterId });
  await lumora.navigateToLumora(target);
  server.verify();
  expect(presentToast).not.toHaveBeenCalled();
});
