import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { map, Observable } from 'rxjs';
import { listOf, Reply } from '../http/reply';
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

  /** The server's languages, as far as this build can speak them. */
  getLocales(): Observable<Locale[]> {
    const url = `${AppSettings.APP_API_URL}api/locales/available_languages`;
    return this.http.get<Reply & { locales?: Locale[] | null }>(url).pipe(
      map(listOf('locales')),
      map((locales) => locales.filter(({ code }) => available_locales.includes(code))),
    );
  }
}
