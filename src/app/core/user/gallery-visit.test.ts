import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { CommonService } from '../feedback/common.service';
import { PersistentStore } from '../store/persistent-store';
import { GalleryVisit } from './gallery-visit';

describe('GalleryVisit', () => {
  afterEach(() => {
    vi.unstubAllEnvs();
    vi.useRealTimers();
    localStorage.clear();
  });

  const accounts = [{ userId: 17 }, { userId: 99 }];
  it.each([
    { userrole: 'employee', userid: 5, key: 'lastAccessedValue_5' },
    { userrole: 'guardian', userid: 42, key: 'lastAccessedValue_17_42' },
  ])('saves the visit of a $userrole as $key', ({ key, ...account }) => {
    vi.stubEnv('TZ', 'Asia/Kolkata');
    vi.useFakeTimers({ now: new Date('2024-03-05T09:07:03+05:30') });
    const store: Record<string, unknown> = { ...account, accounts };
    TestBed.configureTestingModule({
      providers: [
        provideTestServer(),
        { provide: CommonService, useValue: {} },
        { provide: PersistentStore, useValue: { get: (name: string) => store[name] } },
      ],
    });
    const visit = TestBed.inject(GalleryVisit);
    expect(visit.last()).toBeNull();
    visit.remember();
    expect(localStorage.getItem(key)).toBe('"Tue Mar 05 2024 09:07:03 "');
    expect(visit.last()).toBe('Tue Mar 05 2024 09:07:03 ');
  });
});
