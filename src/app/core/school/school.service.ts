import { inject, Service } from '@angular/core';
import { PersistentStore } from '../store/persistent-store';

const KEYS = {
  name: 'SCHOOL_NAME',
  address: 'SCHOOL_ADDRESS',
  currency: 'SCHOOL_CURRENCY',
  locale: 'locale',
  rtl: 'rtl',
  user_preferred_locale: 'user_preferred_locale',
};

/** The current school's settings. */
@Service()
export class SchoolService {
  private readonly store = inject(PersistentStore);

  setSchool(setting: keyof typeof KEYS, value: unknown): void {
    void this.store.set(KEYS[setting], value);
  }

  getSchool<Value = string>(setting: keyof typeof KEYS): Promise<Value | undefined> {
    return this.store.get(KEYS[setting]);
  }
}
