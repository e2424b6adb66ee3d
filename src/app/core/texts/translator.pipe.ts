import { inject, Pipe, PipeTransform } from '@angular/core';
import { Texts } from './texts.service';

/**
 * Shows a text in the current language: `{{ 'news.title' | translator }}`, or with a value:
 * `{{ 'news.count' | translator: { key: 3 } }}`. If a value is missing, the whole text is left out, so that
 * nobody reads "for undefined".
 */
// Not pure, because the text changes with the language while the key stays the same.
@Pipe({ name: 'translator', pure: false })
export class TranslatorPipe implements PipeTransform {
  private readonly texts = inject(Texts);

  transform(key: string, values?: Record<string, unknown> | null | false): string {
    if (values && Object.values(values).some(isMissing)) return '';
    return this.texts.get(key, values || undefined);
  }
}

const isMissing = (value: unknown) => value == null || value === '' || Number.isNaN(value);
