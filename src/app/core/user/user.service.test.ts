import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { CommonService } from '../feedback/common.service';
import { provideTestServer } from '../../../testing/server';
import { AppSettings } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';
import { UserService } from './user.service';

describe('UserService', () => {
  let user: UserService;
  let store: PersistentStore;
  let server: HttpTestingController;
  const api = (path: string) => `${AppSettings.APP_API_URL}api/${path}`;

  beforeEach(async () => {
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [provideTestServer(), { provide: CommonService, useValue: {} }],
    });
    user = TestBed.inject(UserService);
    store = TestBed.inject(PersistentStore);
    server = TestBed.inject(HttpTestingController);
    await store.ready;

    user.setAccessToken('abc');
    user.setUserId(7);
    user.setMasterUserId(5);
    user.setUsername('ada');
    user.setRole('guardian');
    user.setUser({});
    user.setAccounts([]);
    user.setAccessTokens([]);
    store.set('vobly_token', 'learner');
    store.set('mobiletoken_vobly', 'mobile');
    localStorage.setItem('vobly_learn_url', 'https://learn.example/');
    localStorage.setItem('home_cards', '{}');
    localStorage.setItem('assignments_filterall_subject_filter_data', '[1]');
  });

  it('signs out at once, even if the server never replies', () => {
    user.logout();
    expect(store.keys().sort()).toEqual(['master_id', 'userid', 'username']);
  });

  it('deletes the device, and then the token, even if the first request fails', () => {
    user.setDevice({ device_id: 'a/b', device_type: 'android' });
    user.logout();
    const device = server.expectOne(api('mobile_devices/a%2Fb?device_type=android'));
    server.expectNone(api('app_tokens/7'));
    device.error(new ProgressEvent('error'));
    const token = server.expectOne(api('app_tokens/7')).request;
    for (const { method, headers } of [device.request, token])
      expect([method, headers.get('Authorization')]).toEqual(['DELETE', 'Bearer token=abc;']);
  });

  it('signs out all logins of the user, each with its own token', () => {
    const child = { role: 'guardian', token: 'abc', userId: 5, fullName: 'Ada' };
    const employee = { id: 3, role: 'employee', token: 'xyz', userId: 6, fullName: 'Eve' };
    user.setAccounts([{ ...child, id: 7 }, { ...child, id: 8 }, employee]);
    user.setAccessToken('abc;student_id=7');
    user.logout();
    const sent = server.match(({ method }) => method === 'DELETE').map(({ request }) => request);
    expect(sent.map(({ url, headers }) => [url, headers.get('Authorization')])).toEqual([
      [api('app_tokens/7'), 'Bearer token=abc;student_id=7;'],
      [api('app_tokens/3'), 'Bearer token=xyz;'],
    ]);
  });

  it('removes the learner, the cards of home and the choices in filters with the account', () => {
    user.setAccessToken('other');
    expect(store.keys().filter((key) => key.includes('vobly'))).toEqual([]);
    expect(localStorage.getItem('vobly_learn_url')).toBeNull();
    expect(localStorage.getItem('home_cards')).toBeNull();
    expect(localStorage.getItem('assignments_filterall_subject_filter_data')).toBeNull();
  });
});
