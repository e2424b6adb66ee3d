/*
 * Checks which status subscribers of PartnerStatus see as user ids arrive and requests succeed,
 * fail or are cancelled. Ids go in through the subject, and the test server holds each request
 * open until the test answers it, so the order of the replies is under the test's control.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { PartnerStatus } from './partner-status';

describe('PartnerStatus', () => {
  let status: PartnerStatus;
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTestServer()] });
    status = TestBed.inject(PartnerStatus);
  });

  // Taking the request with expectOne also removes it from the open ones, so a later expectNone
  // notices only a new request.
  const push = (userId: number) => {
    status.masterUserIdSubject.next(userId);
    return TestBed.inject(HttpTestingController).expectOne(({ urlWithParams }) =>
      urlWithParams.endsWith(`/pluginStatus?user_id=${userId}`),
    );
  };

  it('is the status of the current user, whichever reply arrives last', () => {
    const seen: boolean[] = [];
    status.isLumoraPluginEnabled.subscribe((on) => seen.push(on));
    push(7).flush({ plugin_status: true });
    const lateRequest = push(7);
    // The same user again, while the request is in flight, needs no second request.
    status.masterUserIdSubject.next(7);
    TestBed.inject(HttpTestingController).expectNone(() => true);
    // Switching from 7 to 8 cancels the open request and emits false before the reply for 8.
    const ownRequest = push(8);
    expect([seen, lateRequest.cancelled]).toEqual([[true, false], true]);
    ownRequest.flush({ plugin_status: true });
    expect(seen).toEqual([true, false, true]);
  });

  it('is off if the first request of a user fails, and later subscribers get it at once', () => {
    status.isLumoraPluginEnabled.subscribe();
    push(7).flush({ plugin_status: true });
    // User 7 already has a status, so this error emits nothing and true stays for the later
    // subscriber.
    push(7).error(new ProgressEvent('error'));
    const laterSubscriber = vi.fn();
    status.isLumoraPluginEnabled.subscribe(laterSubscriber);
    push(8).error(new ProgressEvent('error'));
    expect(laterSubscriber.mock.calls).toEqual([[true], [false], [false]]);
  });
});
