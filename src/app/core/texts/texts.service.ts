import { HttpClient } from '@angular/common/http';
import { inject, Service, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { fillIn } from './message';

interface Dictionary {
  [key: string]: string | Dictionary;
}

/** The app's texts in the current language: `this.texts.get('news.title')`. Templates use the pipe `translator`. */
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
   * Returns the text for a key. In a template or a `computed`, it changes with the language. If the key is
   * unknown, or the texts are still loading, returns `fallback`.
   */
  get(key: string, values?: Record<string, unknown> | null, fallback = key): string {
    const { language, texts } = this.dictionary();
    let text: string | Dictionary | undefined = texts;
    // Some keys are whole sentences that end with dots. These dots belong to the key.
    for (const part of key.split(/\.(?!\.*$)/))
      text = typeof text === 'object' ? text[part] : undefined;
    if (typeof text !== 'string') return fallback;
    return text.includes('{') ? fillIn(text, values ?? {}, language) : text;
  }
}
