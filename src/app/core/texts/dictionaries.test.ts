/*
 * Compares the dictionaries with the app's source code and with each other. The sources are read
 * as plain text and searched for keys by patterns, and each dictionary becomes a flat map from
 * full key to text. English is the reference: it must have the keys that the code uses, and the
 * other languages must have its keys and values. One test also sends the English file through
 * `Texts`, to check the lookup itself.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { IntlMessageFormat } from 'intl-messageformat';
import englishFile from '../../../assets/i18n/en.json';
import { provideTestServer } from '../../../testing/server';
import { Texts } from './texts.service';

/**
 * Vite provides `glob`. With `eager`, it returns the contents at once instead of functions that
 * load them.
 */
declare global {
  interface ImportMeta {
    glob<Content>(files: string | string[], options: object): Record<string, Content>;
  }
}

/**
 * Comments are cut out, so that a key that only a comment mentions doesn't count as used. A `//`
 * after code stays, because the pattern wants it at the start of a line.
 */
const code = Object.values(
  import.meta.glob<string>(['/src/app/**/*.{ts,html}', '!/src/app/**/*.test.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  }),
).map((file) => file.replace(/\/\*.*?\*\/|^\s*\/\/.*?$/gms, ''));

const dictionaries = Object.entries(
  import.meta.glob<object>('/src/assets/i18n/*.json', { import: 'default', eager: true }),
).map(([file, texts]) => ({ language: /(\w+)\.json/.exec(file)![1], texts: byFullKey(texts) }));
const english = dictionaries.find(({ language }) => language === 'en')!.texts;

/** Turns `{ toast: { copied: "…" } }` into `toast.copied`. */
function byFullKey(texts: object, group = ''): Map<string, string> {
  return new Map(
    Object.entries(texts).flatMap(([key, text]: [string, string | object]) =>
      typeof text === 'string' ? [[group + key, text]] : [...byFullKey(text, `${group}${key}.`)],
    ),
  );
}

/**
 * Each pattern needs the `g` flag, or `matchAll` throws, and its first group must capture the key.
 */
const matchesOf = (pattern: RegExp) =>
  new Set(code.flatMap((file) => [...file.matchAll(pattern)].map((match) => match[1])));

/**
 * With the group `errors`, "Try again" becomes `errors.try_again`.
 */
const toKey = (group: string) => (text: string) =>
  `${group}.${text.toLowerCase().replaceAll(' ', '_')}`;

type Elements = ReturnType<IntlMessageFormat['getAst']>;

const elementsOf = (text: string, language: string): Elements =>
  everyElement(new IntlMessageFormat(text, language, undefined, { ignoreTag: true }).getAst());

/**
 * The forms of a plural or select are messages themselves, so a plural inside another form is
 * found too.
 */
const everyElement = (elements: Elements): Elements =>
  elements.flatMap((element) => [
    element,
    ...('options' in element
      ? Object.values(element.options).flatMap((form) => everyElement(form.value))
      : []),
  ]);

/** Names of the values in a message. Plain text (type 0) has a `value` too, but isn't one. */
const valuesIn = (text: string, language: string) => [
  ...new Set(
    elementsOf(text, language)
      .filter((element) => 'value' in element && Number(element.type) !== 0)
      .map((element) => (element as { value: string }).value),
  ),
];

/** Says what is wrong with a message. Undefined if it is correct. */
function errorIn(text: string, language: string): string | undefined {
  try {
    const { pluralCategories } = new Intl.PluralRules(language).resolvedOptions();
    // An exact form can stand in for a category: `=1` with `other` is enough in English, which has
    // only "one" and "other". Arabic also needs `few`, `many`, and `two` or `=2`.
    const exact: Record<string, string> = { one: '=1', two: '=2' };
    for (const element of elementsOf(text, language)) {
      if (!('pluralType' in element)) continue;
      // The form "other" is also used for zero.
      const missing = pluralCategories.filter(
        (form) =>
          form !== 'zero' && !(form in element.options) && !(exact[form] in element.options),
      );
      if (missing.length) return `no form for ${missing.join(', ')}`;
    }
    return undefined;
  } catch (error) {
    return String(error);
  }
}

it('the English dictionary has every text that the code uses', () => {
  const keysInCode = [
    // A key stands in quotes, or in an attribute of an element. File names look the same, but aren't keys.
    ...matchesOf(/(?:'|\s[\w-]+=")([a-z]\w*(?:\.\w+)+)(?<!\.(?:pdf|png|svg|jpg|json|css|js))['"]/g),
    ...[...matchesOf(/(?:(?:while|present)Loading\(|\bloader: )'([^']+)'/g)].map(toKey('loader')),
    ...[...matchesOf(/(?:presentAlert\(|\b(?:token|userId|masterUserId): )'([A-Z][^']+)'/g)].map(
      toKey('errors'),
    ),
  ];
  // If the code puts a key together, only its beginning can be checked: `home.${role}`, 'home.' + role.
  const beginnings = matchesOf(/['`]([a-z]\w*\.[\w.]*)(?:\$\{|' \+)/g);
  const keys = [...english.keys()];
  // A used key may also name a whole group: `home.cards` is found if `home.cards.title` exists.
  // The added dots keep `home.car` from matching `home.cards`. Strings that the code continues,
  // such as 'home.role_' + role, are left to the check of beginnings.
  const missing = [
    ...keysInCode.filter(
      (usedKey) =>
        !beginnings.has(usedKey) && !keys.some((key) => `${key}.`.startsWith(`${usedKey}.`)),
    ),
    ...[...beginnings].filter((beginning) => !keys.some((key) => key.startsWith(beginning))),
  ];
  expect(missing).toEqual([]);
});

it('finds each text by its key, also if the key ends with dots', async () => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const texts = TestBed.inject(Texts);
  const loaded = texts.use('en');
  // The request must be answered before `loaded` is awaited, or the test would wait forever.
  TestBed.inject(HttpTestingController).expectOne('./assets/i18n/en.json').flush(englishFile);
  await loaded;
  const plain = [...english].filter(([, text]) => !text.includes('{'));
  expect(plain.filter(([key, text]) => texts.get(key) !== text)).toEqual([]);
});

describe.each(dictionaries)('the texts in "$language"', ({ language, texts }) => {
  it('are valid, and have a form for every number', () => {
    const errors = [...texts].map(([key, text]) => [key, errorIn(text, language)]);
    expect(errors.filter(([, error]) => error)).toEqual([]);
  });

  it('have the same keys and values as the English ones', () => {
    expect([...texts.keys()].sort()).toEqual([...english.keys()].sort());
    // Sorted, because a translation may use its values in another order.
    const others = [...texts].filter(
      ([key, text]) =>
        String(valuesIn(text, language).sort()) !==
        String(valuesIn(english.get(key)!, 'en').sort()),
    );
    expect(others).toEqual([]);
  });
});
