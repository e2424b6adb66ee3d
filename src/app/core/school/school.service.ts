import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { AppSettings, available_locales } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';

const KEYS = {
  name: 'SCHOOL_NAME',
  address: 'SCHOOL_ADDRESS',
  currency: 'SCHOOL_CURRENCY',
  /** The school's own language. */
  locale: 'locale',
  rtl: 'rtl',
  /** The user's choice of language, which stays when he changes the school. */
  user_preferred_locale: 'user_preferred_locale',
};

export interface Locale {
  name: string;
  code: string;
  rtl: unknown;
}

interface Locales {
  locales?: Locale[];
  default_locale?: Locale;
}

const ENGLISH: Locale = { name: 'English', code: 'en', rtl: 'false' };

/** The current school's settings, and the languages to choose from. */
@Service()
export class SchoolService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(PersistentStore);

  setSchool(setting: keyof typeof KEYS, value: unknown): void {
    this.store.set(KEYS[setting], value);
  }

  getSchool<Value = string>(setting: keyof typeof KEYS): Value | undefined {
    return this.store.get(KEYS[setting]);
  }

  /** The server's languages, as far as this build can speak them; English when the server can't be asked. */
  getLocales(): Promise<Locales> {
    const url = `${AppSettings.APP_API_URL}api/locales/available_languages`;
    return firstValueFrom(
      this.http.get<Locales>(url).pipe(
        catchError(() => of({ locales: [ENGLISH], default_locale: ENGLISH })),
        map((reply) => ({
          ...reply,
          locales: reply.locales?.filter(({ code }) => available_locales.includes(code)),
        })),
      ),
    );
  }
}
