import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Language } from '../texts/language';
import { ProfileService } from '../user/profile.service';
import { SchoolDetails } from './school-details';

it.each([
  { order: 'before the page opens', pageWaits: false, preloaded: 'Riverside' },
  { order: 'while the page waits', pageWaits: true, preloaded: undefined },
])('gives a reply that arrives $order to one page only', async ({ pageWaits, preloaded }) => {
  const reply = new Subject<object>();
  TestBed.configureTestingModule({
    providers: [
      { provide: ProfileService, useValue: { getSchool: () => reply } },
      { provide: Language, useValue: { apply: () => Promise.resolve() } },
    ],
  });
  const school = TestBed.inject(SchoolDetails);
  school.preload();
  const waitingPage = pageWaits && school.refresh();
  reply.next({ school_details: { school_name: 'Riverside' } });
  await new Promise((resolve) => setTimeout(resolve));
  expect(school.preloaded?.schoolDetails.schoolName).toBe(preloaded);

  const details = await (waitingPage || school.refresh());
  expect([details.schoolDetails.schoolName, school.preloaded]).toEqual(['Riverside', undefined]);
});
