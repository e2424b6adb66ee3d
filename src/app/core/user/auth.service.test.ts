import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { Observable } from 'rxjs';
import { provideTestServer } from '../../../testing/server';
import { SmsRetrieverService } from '../platform/sms-retriever.service';
import { AppSettings } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';
import { AuthService } from './auth.service';

describe('AuthService', () => {
  const getAppHash = vi.fn<() => Promise<string | null>>();
  afterEach(() => vi.restoreAllMocks());

  const open = () => {
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [provideTestServer(), { provide: SmsRetrieverService, useValue: { getAppHash } }],
    });
    return TestBed.inject(AuthService);
  };
  const sent = async (request: Observable<unknown>): Promise<unknown[]> => {
    request.subscribe();
    const server = TestBed.inject(HttpTestingController);
    const { request: sentRequest } = await vi.waitFor(() => server.expectOne(() => true));
    return [
      sentRequest.method,
      sentRequest.urlWithParams.replace(`${AppSettings.APP_API_URL}api/`, ''),
      sentRequest.body as unknown,
    ];
  };

  it.each<[string, (auth: AuthService) => Observable<unknown>, string]>([
    ['a number', (auth) => auth.getOTP('+49 170'), 'otp_secret&mobile_number=%2B49%20170'],
    ['an address', (auth) => auth.getOTPByEmail('a+b@c.d'), 'otp_secret&email=a%2Bb%40c.d'],
    [
      'a code',
      (auth) => auth.verifyOTP('a+b@c.d', 's;t', '0123', 'email'),
      'otp&otp_secret=s%3Bt&otp_value=0123&email=a%2Bb%40c.d',
    ],
    [
      'a code from an Arabic keyboard',
      (auth) => auth.verifyOTP('a@b.c', 's', '٠٤١٩', 'email'),
      'otp&otp_secret=s&otp_value=0419&email=a%40b.c',
    ],
    [
      'a number from a Persian keyboard',
      (auth) => auth.getOTP('۰۹۱'),
      'otp_secret&mobile_number=091',
    ],
    [
      'another code',
      (auth) => auth.resendOTP('+49', 'mobile_number', 's&t'),
      'otp_resend&otp_secret=s%26t&mobile_number=%2B49',
    ],
  ])('sends %s in the form that the server expects', async (_what, request, query) => {
    expect(await sent(request(open()))).toEqual(['POST', `app_tokens?type=${query}`, {}]);
  });

  it.each([
    { platform: 'android', bySms: true, hash: 'h4sh', hashField: { smsretriverhashcode: 'h4sh' } },
    { platform: 'android', bySms: true, hash: null, hashField: {} },
    { platform: 'android', bySms: false, hash: 'h4sh', hashField: {} },
    { platform: 'ios', bySms: true, hash: 'h4sh', hashField: {} },
  ])(
    'asks for an SMS that the phone can read, if possible: $platform, $bySms, $hash',
    async ({ platform, bySms, hash, hashField }) => {
      const auth = open();
      vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform);
      getAppHash.mockResolvedValue(hash);
      TestBed.inject(PersistentStore).set('2fa_enabled', true);
      TestBed.inject(PersistentStore).set('sms_otp_enabled', bySms);
      expect(await sent(auth.getTokenByUsernameAndPassword('ada', 'secret'))).toEqual([
        'POST',
        'v1/auth/login_with_password',
        { username: 'ada', password: 'secret', ...hashField },
      ]);
    },
  );
});
