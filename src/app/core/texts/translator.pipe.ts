import { inject, Pipe, PipeTransform } from '@angular/core';
import { Texts } from './texts.service';

/** `{{ 'news.title' | translator }}`, `{{ 'news.count' | translator: { key: 3 } }}` */
// Not pure: the text changes with the language while the key stays.
@Pipe({ name: 'translator', pure: false })
export class TranslatorPipe implements PipeTransform {
  private readonly texts = inject(Texts);

  transform(key: string, values?: Record<string, unknown> | null | false): string {
    return this.texts.get(key, values || undefined);
  }
}
