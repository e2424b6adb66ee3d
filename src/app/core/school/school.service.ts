import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { map, Observable } from 'rxjs';
import { listOf, Reply } from '../http/reply';
import { parseUrl } from '../filters/parse-url';
import { AppSettings, available_locales } from '../settings/app-settings';
import { isReadOnTheWay } from '../settings/build-settings';
import { PersistentStore } from '../store/persistent-store';
import { Stored } from '../store/stored';

const KEYS = {
  name: 'SCHOOL_NAME',
  address: 'SCHOOL_ADDRESS',
  currency: 'SCHOOL_CURRENCY',
  website: 'SCHOOL_WEBSITE',
  /** Its web address in the directory of schools. */
  domain: 'domain',
  /** The school's own language. */
  locale: 'locale',
  rtl: 'rtl',
  /** The user's choice of language, which stays when he changes the school. */
  user_preferred_locale: 'user_preferred_locale',
} as const;
type Keys = typeof KEYS;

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

  setSchool<Setting extends keyof Keys>(setting: Setting, value: Stored[Keys[Setting]]): void {
    this.store.set(KEYS[setting], value);
  }

  getSchool<Setting extends keyof Keys>(setting: Setting): Stored[Keys[Setting]] | undefined {
    return this.store.get(KEYS[setting]);
  }

  /** Whether an address leads to the school's own servers, and nobody can read along on the way. */
  owns(address: string): boolean {
    const url = parseUrl(address, document.baseURI);
    if (!url || !/^https?:$/.test(url.protocol) || isReadOnTheWay(url.href)) return false;
    const sites = [this.getSchool('website'), this.getSchool('domain')].map(hostOf);
    return (
      url.hostname === parseUrl(AppSettings.APP_API_URL, document.baseURI)?.hostname ||
      sites.some((site) => site && `.${url.hostname}`.endsWith(`.${site}`))
    );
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

/** The host that a school names, with or without "https://" and "www.": beside that, "docs." is its own too. */
const hostOf = (site?: string | null): string | undefined => {
  const address = (site ?? '').trim();
  const url = parseUrl(/^https?:/i.test(address) ? address : `https://${address}`);
  const host = url?.hostname.replace(/^www\./, '');
  // "example" alone would let everybody in.
  return host?.includes('.') ? host : undefined;
};
