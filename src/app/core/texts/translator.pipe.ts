import { inject, Pipe, PipeTransform } from '@angular/core';
import { Texts } from './texts.service';

/**
 * `{{ 'news.title' | translator }}`, `{{ 'news.count' | translator: { key: 3 } }}`. What a server has
 * not told leaves out the whole phrase: nobody reads "for undefined".
 */
// Not pure: the text changes with the language while the key stays.
@Pipe({ name: 'translator', pure: false })
export class TranslatorPipe implements PipeTransform {
  private readonly texts = inject(Texts);

  transform(key: string, values?: Record<string, unknown> | null | false): string {
    if (values && Object.values(values).some(isMissing)) return '';
    return this.texts.get(key, values || undefined);
  }
}

const isMissing = (value: unknown) => value == null || value === '' || Number.isNaN(value);
