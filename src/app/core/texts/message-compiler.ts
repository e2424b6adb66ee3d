/*
 * Prepares dictionaries for ngx-translate, group by group: a text without `{` stays a string, any
 * other becomes a function that fills in the values. A message that can't be read or filled in is
 * logged and shown as it is written.
 */
import { Service } from '@angular/core';
import {
  InterpolatableTranslationObject,
  InterpolateFunction,
  TranslateCompiler,
  TranslationObject,
} from '@ngx-translate/core';
import { IntlMessageFormat } from 'intl-messageformat';

/** Reads ICU messages: `{name}`, `{n, plural, =0 {none} one {# file} other {# files}}`. */
@Service()
export class MessageCompiler extends TranslateCompiler {
  compile(text: string, language: string): string | InterpolateFunction {
    if (!text.includes('{')) return text;
    let message: IntlMessageFormat | undefined;
    return (values) => {
      try {
        // Parsed at the first use and then kept, so messages that are never shown cost no parsing.
        message ??= new IntlMessageFormat(text, language, undefined, { ignoreTag: true });
        return String(message.format(values));
      } catch (error) {
        console.error(`Text "${text}" (${language}):`, error);
        return text;
      }
    };
  }

  compileTranslations(texts: TranslationObject, language: string): InterpolatableTranslationObject {
    return Object.fromEntries(
      Object.entries(texts).map(([key, text]) => [
        key,
        typeof text === 'string'
          ? this.compile(text, language)
          : this.compileTranslations(text as TranslationObject, language),
      ]),
    );
  }
}
