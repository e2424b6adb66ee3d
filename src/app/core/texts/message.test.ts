/*
 * Holds `fillIn` to the results of `intl-messageformat`, in English and Arabic, and checks how
 * missing values are treated by `fillIn` and by `TranslatorPipe`.
 */
import { IntlMessageFormat } from 'intl-messageformat';
import { TestBed } from '@angular/core/testing';
import { fillIn } from './message';
import { Texts } from './texts.service';
import { TranslatorPipe } from './translator.pipe';

/**
 * The number 5 takes the form `other` in English but `few` in Arabic, so both languages together
 * reach all forms.
 */
const CLASSES =
  '{ n, plural, =0 {No classes} =1 {{n} class for {who}} few {# صفوف} other {# classes, {kind, select, old {once # more} other {new}}} }';

// The name "Ada {n}" shows that braces inside a value are not filled in again.
it.each([
  { text: 'Hello {name}, {name}!', values: { name: 'Ada {n}' } },
  { text: 'Item #1 for {n} at 100 %', values: { n: 1000 } },
  ...[0, 1, 5, 1200].map((n) => ({ text: CLASSES, values: { n, who: 'Ada', kind: 'old' } })),
  { text: CLASSES, values: { n: '7', who: 'Ada', kind: 'unheard of' } },
])('fills $values into $text like the library for this format', ({ text, values }) => {
  for (const language of ['en', 'ar']) {
    const expected = new IntlMessageFormat(text, language, undefined, { ignoreTag: true });
    // These invisible characters isolate the direction of a text. The library adds none, so they
    // are removed before comparing.
    const filled = fillIn(text, values, language).replace(/[\u2068\u2069]/g, '');
    expect(filled).toBe(String(expected.format(values)));
  }
});

it('logs a missing value', () => {
  const report = vi.spyOn(console, 'error').mockReturnValue();
  fillIn('Hello {name}', {}, 'en');
  expect(report).toHaveBeenCalledOnce();
});

it.each([[undefined], [null], [''], [NaN], [0], ['5 A']])(
  'shows a text only if its value is not missing: %s',
  (name) => {
    const texts = { get: (_: string, values: { name: unknown }) => `for ${values.name as string}` };
    TestBed.configureTestingModule({
      providers: [TranslatorPipe, { provide: Texts, useValue: texts }],
    });
    const shown = TestBed.inject(TranslatorPipe).transform('for', { name });
    // Zero is a real value, unlike NaN or an empty text.
    expect(shown).toBe(name || name === 0 ? `for ${name}` : '');
  },
);
