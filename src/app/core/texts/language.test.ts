/*
 * Runs `Language` with the real store and `Texts`, but with a fake `HttpClient`. Each fake
 * dictionary holds its own language code as the text `hello`, so `texts.get('hello')` tells which
 * one is in use. The tests compare this with the reported code and with `lang` and `dir` of the
 * page.
 */
import { HttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { PersistentStore } from '../store/persistent-store';
import { Language } from './language';
import { Texts } from './texts.service';

const page = document.documentElement;

function start() {
  localStorage.clear();
  // All tests share one document, so a direction left by the test before would distort the result.
  page.dir = 'ltr';
  const missing: string[] = [];
  const dictionaries = {
    get: (file: string) => {
      const [, code] = /(\w+)\.json/.exec(file)!;
      // Looks into `missing` at each request, so a test can still add a language after `start()`.
      return missing.includes(code) ? throwError(() => new Error('gone')) : of({ hello: code });
    },
  };
  TestBed.configureTestingModule({ providers: [{ provide: HttpClient, useValue: dictionaries }] });
  return {
    language: TestBed.inject(Language),
    store: TestBed.inject(PersistentStore),
    texts: TestBed.inject(Texts),
    missing,
  };
}

it.each([
  { stored: {}, code: 'en', dir: 'ltr', when: 'nothing is chosen' },
  {
    stored: { locale: 'ar', rtl: true },
    code: 'ar',
    dir: 'rtl',
    when: 'it is the language of the school',
  },
  {
    stored: { locale: 'ar', rtl: '1' },
    code: 'ar',
    dir: 'rtl',
    when: 'the school sends the direction as a text',
  },
  {
    stored: { locale: 'ar' },
    code: 'ar',
    dir: 'rtl',
    when: 'the school has not sent the direction yet',
  },
  {
    stored: { locale: 'ar', rtl: true, user_preferred_locale: 'en' },
    code: 'en',
    dir: 'ltr',
    when: 'the user of a right-to-left school wants English',
  },
  {
    stored: { locale: 'en', rtl: false, user_preferred_locale: 'ar' },
    code: 'ar',
    dir: 'rtl',
    when: 'the user of an English school wants Arabic',
  },
  {
    stored: { locale: 'he', rtl: true },
    code: 'en',
    dir: 'ltr',
    when: 'the build has no texts in the language of the school',
  },
])('uses $code, $dir, when $when', async ({ stored, code, dir }) => {
  const { language, store, texts } = start();
  store.setAll(stored);
  await language.apply();
  expect([language.currentLangLocale(), texts.get('hello'), page.lang, page.dir]).toEqual([
    code,
    code,
    code,
    dir,
  ]);
});

it('uses the newest choice', async () => {
  const { language, store } = start();
  store.set('user_preferred_locale', 'ar');
  const first = language.apply();
  // `apply` reads the choice in a promise callback, which runs after this line. So even the first
  // call already finds English.
  store.set('user_preferred_locale', 'en');
  await Promise.all([first, language.apply()]);
  expect([language.currentLangLocale(), page.dir]).toEqual(['en', 'ltr']);
});

it('keeps the language if the new texts fail to load', async () => {
  const report = vi.spyOn(console, 'error').mockReturnValue();
  const { language, store, texts, missing } = start();
  missing.push('ar');
  store.set('user_preferred_locale', 'ar');
  // `apply` doesn't reject: it logs the error and goes back to the English texts. The direction is
  // set only after the texts have loaded, so it stays "ltr".
  await language.apply();
  expect([texts.get('hello'), page.dir]).toEqual(['en', 'ltr']);
  expect(report).toHaveBeenCalled();
});
