import { DOCUMENT, inject, Service, signal } from '@angular/core';
import { isSet } from '../http/reply';
import { SchoolService } from '../school/school.service';
import { available_locales } from '../settings/app-settings';
import { SyncStore } from '../store/sync-store';
import { Texts } from './texts.service';

/**
 * The app's language: the one that the user has chosen, or else the school's, or else English. Call
 * `await this.language.apply()` after a change.
 */
@Service()
export class Language {
  private readonly texts = inject(Texts);
  private readonly school = inject(SchoolService);
  private readonly syncStore = inject(SyncStore);
  private readonly page = inject(DOCUMENT).documentElement;
  private readonly code = signal('en');
  private change: Promise<void> = Promise.resolve();

  /** The code of the language, such as "ar". */
  readonly currentLangLocale = this.code.asReadonly();

  /**
   * Changes texts, dates and direction to the right language. Call it when the user's choice or the school
   * may have changed. It never fails: if the new texts can't be loaded, the old language stays.
   */
  apply(): Promise<void> {
    // Each change waits for the one before, so that the newest call decides.
    this.change = this.change
      .then(() => this.use())
      .catch((error: unknown) => {
        console.error('The language could not be changed:', error);
        return this.texts.use(this.code());
      })
      // If no texts can be loaded at all, the app still works, but shows their keys.
      .catch(() => {});
    return this.change;
  }

  /** Uses the language of the last start, for a message that shows before the store is loaded. */
  applyLast(): Promise<void> {
    const code = this.syncStore.getItem('languageCode') ?? 'en';
    return this.use({ code, rtl: code === 'ar' });
  }

  private async use({ code, rtl } = this.chosenLanguage()): Promise<void> {
    // At the next start, `index.template.html` loads the texts of this language before the app's code.
    this.syncStore.setItem('languageCode', code);
    // Dates start in English, so only a change of language needs to load their code.
    const dateCode = code !== this.code() && import('../dates/dates');
    await this.texts.use(code);
    if (dateCode) await (await dateCode).useDateLocale(code);
    this.page.lang = code;
    this.page.dir = rtl ? 'rtl' : 'ltr';
    this.code.set(code);
  }

  private chosenLanguage(): { code: string; rtl: boolean } {
    const chosen = this.school.getSchool('user_preferred_locale');
    if (isAvailable(chosen)) return { code: chosen, rtl: chosen === 'ar' };
    const schoolLanguage = this.school.getSchool('locale');
    if (isAvailable(schoolLanguage)) {
      // Until the school sends its direction, its language decides.
      const rtl = this.school.getSchool('rtl') ?? schoolLanguage === 'ar';
      return { code: schoolLanguage, rtl: isSet(rtl) };
    }
    return { code: 'en', rtl: false };
  }
}

const isAvailable = (code?: string): code is string => !!code && available_locales.includes(code);
