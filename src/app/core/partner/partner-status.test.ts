import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { PartnerStatus } from './partner-status';

describe('the flag of the partner service', () => {
  let status: PartnerStatus;
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideTestServer()] });
    status = TestBed.inject(PartnerStatus);
  });

  const push = (userId: number) => {
    status.masterUserIdSubject.next(userId);
    return TestBed.inject(HttpTestingController).expectOne(({ urlWithParams }) =>
      urlWithParams.endsWith(`/pluginStatus?user_id=${userId}`),
    );
  };

  it('belongs to the user in use, whatever the order of the answers', () => {
    const seen: boolean[] = [];
    status.isLumoraPluginEnabled.subscribe((on) => seen.push(on));
    push(7).flush({ plugin_status: true });
    const late = push(7);
    // Named again meanwhile, he is not asked for again.
    status.masterUserIdSubject.next(7);
    TestBed.inject(HttpTestingController).expectNone(() => true);
    const own = push(8);
    expect([seen, late.cancelled]).toEqual([[true, false], true]);
    own.flush({ plugin_status: true });
    expect(seen).toEqual([true, false, true]);
  });

  it('is off when it cannot be asked, and known to who comes later', () => {
    status.isLumoraPluginEnabled.subscribe();
    push(7).error(new ProgressEvent('error'));
    const later = vi.fn();
    status.isLumoraPluginEnabled.subscribe(later);
    expect(later.mock.calls).toEqual([[false]]);
  });
});
