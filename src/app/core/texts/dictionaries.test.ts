import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { IntlMessageFormat } from 'intl-messageformat';
import englishFile from '../../../assets/i18n/en.json';
import { provideTestServer } from '../../../testing/server';
import { Texts } from './texts.service';

declare global {
  interface ImportMeta {
    glob<Content>(files: string | string[], options: object): Record<string, Content>;
  }
}

const code = Object.values(
  import.meta.glob<string>(['/src/app/**/*.{ts,html}', '!/src/app/**/*.test.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  }),
).map((file) => file.replace(/\/\*.*?\*\/|^\s*\/\/.*?$/gms, ''));

const dictionaries = Object.entries(
  import.meta.glob<object>('/src/assets/i18n/*.json', { import: 'default', eager: true }),
).map(([file, texts]) => ({ language: /(\w+)\.json/.exec(file)![1], texts: byWholeKey(texts) }));
const english = dictionaries.find(({ language }) => language === 'en')!.texts;

/** `{ toast: { copied: "…" } }` as `toast.copied`. */
function byWholeKey(texts: object, group = ''): Map<string, string> {
  return new Map(
    Object.entries(texts).flatMap(([key, text]: [string, string | object]) =>
      typeof text === 'string' ? [[group + key, text]] : [...byWholeKey(text, `${group}${key}.`)],
    ),
  );
}

const found = (pattern: RegExp) =>
  new Set(code.flatMap((file) => [...file.matchAll(pattern)].map((match) => match[1])));

const keyOf = (group: string) => (text: string) =>
  `${group}.${text.toLowerCase().replaceAll(' ', '_')}`;

type Elements = ReturnType<IntlMessageFormat['getAst']>;

const elementsOf = (text: string, language: string): Elements =>
  everyElement(new IntlMessageFormat(text, language, undefined, { ignoreTag: true }).getAst());

const everyElement = (elements: Elements): Elements =>
  elements.flatMap((element) => [
    element,
    ...('options' in element
      ? Object.values(element.options).flatMap((form) => everyElement(form.value))
      : []),
  ]);

/** Names of the values that a message takes; plain text, of type 0, has a value too. */
const valuesIn = (text: string, language: string) => [
  ...new Set(
    elementsOf(text, language)
      .filter((element) => 'value' in element && Number(element.type) !== 0)
      .map((element) => (element as { value: string }).value),
  ),
];

/** What keeps a message from being shown well, if anything. */
function faultIn(text: string, language: string): string | undefined {
  try {
    const { pluralCategories } = new Intl.PluralRules(language).resolvedOptions();
    const exact: Record<string, string> = { one: '=1', two: '=2' };
    for (const element of elementsOf(text, language)) {
      if (!('pluralType' in element)) continue;
      // "other" speaks of none as well.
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

it('the code names no text that the English dictionary lacks', () => {
  const named = [
    // In quotes, or as the plain attribute of an element; names of files look alike.
    ...found(/(?:'|\s[\w-]+=")([a-z]\w*(?:\.\w+)+)(?<!\.(?:pdf|png|svg|jpg|json|css|js))['"]/g),
    ...[...found(/(?:(?:while|present)Loading\(|\bloader: )'([^']+)'/g)].map(keyOf('loader')),
    ...[...found(/(?:presentAlert\(|\b(?:token|userId|masterUserId): )'([A-Z][^']+)'/g)].map(
      keyOf('errors'),
    ),
  ];
  // Of a key that is put together, the beginning must exist: `home.${role}`, 'home.' + role.
  const begun = found(/['`]([a-z]\w*\.[\w.]*)(?:\$\{|' \+)/g);
  const keys = [...english.keys()];
  const missing = [
    ...named.filter(
      (name) => !begun.has(name) && !keys.some((key) => `${key}.`.startsWith(`${name}.`)),
    ),
    ...[...begun].filter((beginning) => !keys.some((key) => key.startsWith(beginning))),
  ];
  expect(missing).toEqual([]);
});

it('each text is found by its key, also one with dots at its end', async () => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const texts = TestBed.inject(Texts);
  const arrived = texts.use('en');
  TestBed.inject(HttpTestingController).expectOne('./assets/i18n/en.json').flush(englishFile);
  await arrived;
  const plain = [...english].filter(([, text]) => !text.includes('{'));
  expect(plain.filter(([key, text]) => texts.get(key) !== text)).toEqual([]);
});

describe.each(dictionaries)('the texts in "$language"', ({ language, texts }) => {
  it('can be read, and have a form for every count', () => {
    const faults = [...texts].map(([key, text]) => [key, faultIn(text, language)]);
    expect(faults.filter(([, fault]) => fault)).toEqual([]);
  });

  it('are the same as the English ones, and take the same values', () => {
    expect([...texts.keys()].sort()).toEqual([...english.keys()].sort());
    const others = [...texts].filter(
      ([key, text]) =>
        String(valuesIn(text, language).sort()) !==
        String(valuesIn(english.get(key)!, 'en').sort()),
    );
    expect(others).toEqual([]);
  });
});
