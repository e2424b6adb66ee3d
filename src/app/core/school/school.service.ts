import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { map, Observable } from 'rxjs';
import { listOf, Reply } from '../http/reply';
import { parseUrl } from '../filters/parse-url';
import { AppSettings, available_locales } from '../settings/app-settings';
import { isInsecure } from '../settings/build-settings';
import { PersistentStore } from '../store/persistent-store';
import { Stored } from '../store/stored';

const KEYS = {
  name: 'SCHOOL_NAME',
  address: 'SCHOOL_ADDRESS',
  currency: 'SCHOOL_CURRENCY',
  website: 'SCHOOL_WEBSITE',
  /** The school's web address, from the directory of schools. */
  domain: 'domain',
  /** The school's own language. */
  locale: 'locale',
  rtl: 'rtl',
  /** The language that the user has chosen. It stays when they switch to another school. */
  user_preferred_locale: 'user_preferred_locale',
} as const;
type Keys = typeof KEYS;

export interface Locale {
  name: string;
  code: string;
  rtl: unknown;
}

/** The current school's name, currency, language and so on: `this.school.getSchool('currency')`. */
@Service()
export class SchoolService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(PersistentStore);

  setSchool<Setting extends keyof Keys>(setting: Setting, value: Stored[Keys[Setting]]): void {
    this.store.set(KEYS[setting], value);
  }

  getSchool<Setting extends keyof Keys>(setting: Setting): Stored[Keys[Setting]] | undefined {
    return this.store.get(KEYS[setting]);
  }

  /** Whether an address belongs to the school and is encrypted. Only then, the app may send the user's session there. */
  owns(address: string): boolean {
    const url = parseUrl(address, document.baseURI);
    if (!url || !/^https?:$/.test(url.protocol) || isInsecure(url.href)) return false;
    const sites = [this.getSchool('website'), this.getSchool('domain')].map(hostOf);
    return (
      url.hostname === parseUrl(AppSettings.APP_API_URL, document.baseURI)?.hostname ||
      sites.some((site) => site && `.${url.hostname}`.endsWith(`.${site}`))
    );
  }

  /** The server's languages, if this build has texts for them. */
  getLocales(): Observable<Locale[]> {
    const url = `${AppSettings.APP_API_URL}api/locales/available_languages`;
    return this.http.get<Reply & { locales?: Locale[] | null }>(url).pipe(
      map(listOf('locales')),
      map((locales) => locales.filter(({ code }) => available_locales.includes(code))),
    );
  }
}

/** The host in a school's address, without "www.", so that "docs.school.example" belongs to the school too. */
const hostOf = (site?: string | null): string | undefined => {
  const address = (site ?? '').trim();
  const url = parseUrl(/^https?:/i.test(address) ? address : `https://${address}`);
  const host = url?.hostname.replace(/^www\./, '');
  // A host without a dot, such as "example", would match other people's addresses.
  return host?.includes('.') ? host : undefined;
};
