import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Language } from '../texts/language';
import { ProfileService } from '../user/profile.service';
import { SchoolDetails } from './school-details';

it.each([
  { order: 'before its page opens', pageWaits: false, early: 'Riverside' },
  { order: 'while its page waits', pageWaits: true, early: undefined },
])('keeps an answer for one page alone: it comes $order', async ({ pageWaits, early }) => {
  const reply = new Subject<object>();
  TestBed.configureTestingModule({
    providers: [
      { provide: ProfileService, useValue: { getSchool: () => reply } },
      { provide: Language, useValue: { apply: () => Promise.resolve() } },
    ],
  });
  const school = TestBed.inject(SchoolDetails);
  school.askAhead();
  const waiting = pageWaits && school.refresh();
  reply.next({ school_details: { school_name: 'Riverside' } });
  await new Promise((resolve) => setTimeout(resolve));
  expect(school.early?.schoolDetails.schoolName).toBe(early);

  const details = await (waiting || school.refresh());
  expect([details.schoolDetails.schoolName, school.early]).toEqual(['Riverside', undefined]);
});
