import { Service } from '@angular/core';

/** All keys of `SyncStore`. Add the keys of a new feature here, but no tokens: they belong in `PersistentStore`. */
export type SyncKey =
  | 'isDarkMode'
  | 'languageCode'
  /** Address of the first screen at the last start. The HTML page loads its code before the app runs. */
  | 'firstScreen'
  /** Home's cards from the last visit. The HTML page shows them before the app runs. */
  | 'home_cards'
  | 'showRemoveSchoolPrompt'
  | 'canckeCounterForUpdateAlert'
  | 'notificationDemoShown'
  /** Ids of the notifications that the user has tapped, the latest first. */
  | 'tapped_notifications'
  /** The class and subject of the last assignment that the teacher wrote. */
  | 'assignments_filter_subject_filter_data_2'
  /** The last choices in a section of a filter, by page and tab. */
  | `assignments_${string}_filter_data`
  | `lastAccessedValue_${string}`
  | 'vobly_learn_url'
  | 'vobly_clientId'
  /** The videos that learners have downloaded on this phone. */
  | 'videos';

/**
 * Keeps texts that are no secret, such as `isDarkMode`, in the browser's storage. Unlike `PersistentStore`,
 * it is ready as soon as the app starts: `this.syncStore.getItem('isDarkMode') === 'true'`.
 */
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

  /** Removes all keys that start with `prefix`. */
  removeFilterData(prefix: string): void {
    const keys = Object.keys(localStorage).filter((key) => key.startsWith(prefix));
    for (const key of keys) localStorage.removeItem(key);
  }
}
