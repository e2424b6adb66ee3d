import { HttpClient } from '@angular/common/http';
import { inject, Service, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { fillIn } from './message';

interface Dictionary {
  [key: string]: string | Dictionary;
}

/** The texts of the language in use, by key. */
@Service()
export class Texts {
  private readonly http = inject(HttpClient);
  private readonly dictionary = signal({ language: '', texts: {} });

  async use(language: string): Promise<void> {
    if (language === this.dictionary().language) return;
    const texts = await firstValueFrom(this.http.get<Dictionary>(`./assets/i18n/${language}.json`));
    this.dictionary.set({ language, texts });
  }

  /**
   * The text of a key; read in a template or in `computed`, it follows a change of language. Before
   * the dictionary has arrived, or for an unknown key, it is the text given, else the key.
   */
  get(key: string, values?: Record<string, unknown> | null, otherwise = key): string {
    const { language, texts } = this.dictionary();
    let text: string | Dictionary | undefined = texts;
    // Some keys are whole sentences, with dots at their end.
    for (const part of key.split(/\.(?!\.*$)/))
      text = typeof text === 'object' ? text[part] : undefined;
    if (typeof text !== 'string') return otherwise;
    return text.includes('{') ? fillIn(text, values ?? {}, language) : text;
  }
}
