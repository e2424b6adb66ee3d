import { DOCUMENT, inject, Service, signal } from '@angular/core';
import { isSet } from '../http/reply';
import { SchoolService } from '../school/school.service';
import { available_locales } from '../settings/app-settings';
import { SyncStore } from '../store/sync-store';
import { Texts } from './texts.service';

/** The language that the app speaks: the user's choice, else the school's, else English. */
@Service()
export class Language {
  private readonly texts = inject(Texts);
  private readonly school = inject(SchoolService);
  private readonly syncStore = inject(SyncStore);
  private readonly page = inject(DOCUMENT).documentElement;
  private readonly code = signal('en');
  private change: Promise<void> = Promise.resolve();

  /** Its code; what reads it, texts and dates alike, follows a change at once. */
  readonly currentLangLocale = this.code.asReadonly();

  /**
   * Puts the language in force: texts, dates and direction. Call it whenever the user's choice or
   * the school may have changed; it never fails, at worst the language stays.
   */
  apply(): Promise<void> {
    // One after the other, so that the newest call has the last word.
    this.change = this.change
      .then(() => this.use())
      .catch((error: unknown) => {
        console.error('The language could not be changed:', error);
        return this.texts.use(this.code());
      })
      // Without any dictionary the app shows its keys, and works.
      .catch(() => {});
    return this.change;
  }

  /** For who must be told something before the store says which language he wants. */
  applyLast(): Promise<void> {
    const code = this.syncStore.getItem('languageCode') ?? 'en';
    return this.use({ code, rtl: code === 'ar' });
  }

  private async use({ code, rtl } = this.wanted()): Promise<void> {
    // The page asks for the next start's texts before any code of the app is there.
    this.syncStore.setItem('languageCode', code);
    // Dates are in English until they are told otherwise, so most launches need not wait for them.
    const speakDates = code !== this.code() && import('../dates/dates');
    await this.texts.use(code);
    if (speakDates) await (await speakDates).useDateLocale(code);
    this.page.lang = code;
    this.page.dir = rtl ? 'rtl' : 'ltr';
    this.code.set(code);
  }

  private wanted(): { code: string; rtl: boolean } {
    const chosen = this.school.getSchool('user_preferred_locale');
    if (isAvailable(chosen)) return { code: chosen, rtl: chosen === 'ar' };
    const schools = this.school.getSchool('locale');
    if (isAvailable(schools)) {
      // Until the school has said so, its language tells.
      const rtl = this.school.getSchool('rtl') ?? schools === 'ar';
      return { code: schools, rtl: isSet(rtl) };
    }
    return { code: 'en', rtl: false };
  }
}

const isAvailable = (code?: string): code is string => !!code && available_locales.includes(code);
