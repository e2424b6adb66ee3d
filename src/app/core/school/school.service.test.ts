import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { SchoolService } from './school.service';

it.each([
  { locales: ['fr', 'ar', 'en'].map((code) => ({ code })), offered: ['ar', 'en'] },
  { locales: null, offered: [] },
])('offers the languages of $locales that the build can speak', ({ locales, offered }) => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const codes: string[] = [];
  TestBed.inject(SchoolService)
    .getLocales()
    .subscribe((all) => codes.push(...all.map(({ code }) => code)));
  TestBed.inject(HttpTestingController)
    .expectOne(() => true)
    .flush({ locales });
  expect(codes).toEqual(offered);
});
