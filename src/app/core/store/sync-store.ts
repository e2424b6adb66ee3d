import { Service } from '@angular/core';

/** Every key in use; features add theirs here. Tokens have no place among them: see `PersistentStore`. */
export type SyncKey =
  | 'isDarkMode'
  | 'languageCode'
  /** Address of the last start's first screen, whose code the page asks for before the app runs. */
  | 'firstScreen'
  /** Home's cards at the last visit, which the page shows before the app runs. */
  | 'home_cards'
  | 'showRemoveSchoolPrompt'
  | 'canckeCounterForUpdateAlert'
  | 'notificationDemoShown'
  /** Ids of the notifications that the user has tapped, the latest first. */
  | 'tapped_notifications'
  /** The class and subject for which an assignment was last written. */
  | 'assignments_filter_subject_filter_data_2'
  /** What was last chosen in a section of the filter, by page and tab. */
  | `assignments_${string}_filter_data`
  | `lastAccessedValue_${string}`
  | 'vobly_learn_url'
  | 'vobly_clientId'
  /** Lectures that learners have downloaded on this phone. */
  | 'videos';

/** Interface flags and the like as texts, readable without waiting. They lie in the web storage, in the clear. */
@Service()
export class SyncStore {
  getItem(key: SyncKey): string | null {
    return localStorage.getItem(key);
  }

  setItem(key: SyncKey, text: string): void {
    localStorage.setItem(key, text);
  }

  removeItem(key: SyncKey): void {
    localStorage.removeItem(key);
  }

  /** Removes every key that begins so. */
  removeFilterData(prefix: string): void {
    const keys = Object.keys(localStorage).filter((key) => key.startsWith(prefix));
    for (const key of keys) localStorage.removeItem(key);
  }
}
