import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { map, merge } from 'rxjs';

type Values = Record<string, unknown>;

/** The texts of the language in use, by key. */
@Service()
export class Texts {
  private readonly translate = inject(TranslateService);
  private readonly change = toSignal(
    merge(this.translate.onLangChange, this.translate.onTranslationChange).pipe(
      map((event) => ({ event })),
    ),
  );

  /**
   * The text of a key; read in a template or in `computed`, it follows a change of language. Before
   * the dictionary has arrived, or for an unknown key, it is the text given, else the key.
   */
  get(key: string, values?: Values | null, otherwise = key): string {
    this.change();
    if (!key) return '';
    const text = this.translate.instant(key, values ?? undefined) as string;
    return text === key ? otherwise : text;
  }
}
