import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { SchoolService } from './school.service';

it.each([
  { address: 'https://school.example/receipts/1', own: true },
  { address: 'https://docs.school.example/1', own: true },
  { address: 'https://pay.riverside.example:8443/1', own: true },
  { address: '/local/documents/1', own: true },
  { address: 'http://school.example/1', own: false },
  { address: 'https://notschool.example/1', own: false },
  { address: 'https://school.example.evil.example/1', own: false },
  { address: 'https://school.example@evil.example/1', own: false },
  { address: 'ftp://school.example/1', own: false },
])('says whether $address belongs to the school: $own', ({ address, own }) => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const school = TestBed.inject(SchoolService);
  school.setSchool('website', 'http://www.school.example/home');
  school.setSchool('domain', 'riverside.example');
  expect(school.owns(address)).toBe(own);
});

it.each([
  { locales: ['fr', 'ar', 'en'].map((code) => ({ code })), offered: ['ar', 'en'] },
  { locales: null, offered: [] },
])('offers the languages that the build has texts for: $offered', ({ locales, offered }) => {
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
