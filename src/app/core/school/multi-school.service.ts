import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { map, Observable } from 'rxjs';
import { Failures } from '../loading/failures.service';
import { Reply } from '../http/reply';
import { Id, sameId } from '../models/model';
import { PartnerStatus } from '../partner/partner-status';
import { AppSettings } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';
import { SavedSchool, SavedSchools, Stored } from '../store/stored';
import { SyncStore } from '../store/sync-store';
import { Language } from '../texts/language';
import { LEARNING_KEYS, SIGNED_IN_KEYS, UserService } from '../user/user.service';
import { SchoolDetails } from './school-details';

/** A school in the directory. */
export interface DirectorySchool {
  id: number;
  client_id: string;
  school_title: string;
  domain: string;
  locale: string;
  logo_thumb_url: string;
  logo_profile_url: string;
  cover_url: string;
}

interface DirectoryReply extends Reply {
  schools?: DirectorySchool[];
  ok?: boolean;
}

export const MAX_SCHOOLS = 5;

/** These values belong to the phone and its user, not to a school. */
const PHONE_KEYS: (keyof Stored)[] = [
  'schools',
  'device',
  'is_first_launch',
  'first_launch_lang_dialog_shown',
  'user_preferred_locale',
];
const DIRECTORY_KEYS = [
  'locale',
  'domain',
  'logo_profile_url',
  'logo_thumb_url',
  'cover_url',
] as const;

/**
 * Switches between the schools of a user: `await this.schools.switchSchoolById(id)`.
 *
 * `PersistentStore` holds the data of the current school, and under the key `schools` a copy of the data of
 * each saved school. A switch replaces all data at once, so that the data of two schools never gets mixed.
 */
@Service()
export class MultiSchoolService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(PersistentStore);
  private readonly syncStore = inject(SyncStore);
  private readonly user = inject(UserService);
  private readonly details = inject(SchoolDetails);
  private readonly language = inject(Language);
  private readonly partner = inject(PartnerStatus);
  private readonly failures = inject(Failures);

  getSchools(search: string): Observable<DirectoryReply> {
    return this.http
      .get<DirectoryReply>(`${AppSettings.APP_API_URL}api/schools/search`, {
        params: { key: search },
      })
      .pipe(map(withPictures));
  }

  getLoggedInSchools(): SavedSchools | undefined {
    return this.store.get('schools');
  }

  /** Opens a school, with its saved data if there is any. If the user was signed in there, they still are. */
  async switchSchool(school: DirectorySchool | SavedSchool): Promise<void> {
    this.saveChanges();
    const schools = this.store.get('schools');
    const [id, identity] =
      'client_id' in school
        ? [school.id, school.client_id]
        : [school.current_school_id, school.current_school];
    const values = {
      current_school: identity,
      current_school_id: id,
      // Until the new school sends its direction, its language decides.
      rtl: undefined,
      ...Object.fromEntries(DIRECTORY_KEYS.map((key) => [key, school[key]])),
      ...schools?.[String(id)],
    };
    // Otherwise, the next start of the app would show the cards of the old school.
    if (!sameId(id, this.store.get('current_school_id'))) this.syncStore.removeItem('home_cards');
    AppSettings.SCHOOL_IDENTITY = String(values.current_school);
    this.user.clearLearnerAndFilters();
    if (schools) this.store.clear(PHONE_KEYS);
    this.store.setAll(values);
    await this.language.apply();
  }

  /** Opens a saved school. Does nothing if the school isn't saved. */
  async switchSchoolById(id: Id): Promise<void> {
    const school = this.getLoggedInSchools()?.[id];
    if (!school) return;
    await this.switchSchool(school);
    // The school may have changed its language. The user doesn't have to wait for this request.
    if (!this.store.get('user_preferred_locale'))
      this.details
        .refresh()
        .catch((error: unknown) => this.failures.mention(error, { forbidden: 'stay' }));
  }

  /** Saves a copy of the current school's data, and tells `PartnerStatus` which user is signed in. */
  addLoggedInSchool(): void {
    const snapshot = this.snapshot();
    const { master_id: user, userrole, current_school_id: id } = snapshot;
    if (user !== undefined && userrole) this.partner.masterUserIdSubject.next(user);
    if (!AppSettings.MULTI_SCHOOL_MODE || id === undefined) return;

    const schools = this.store.get('schools') ?? {};
    const ids = Object.keys(schools);
    if (!(id in schools) && ids.length >= MAX_SCHOOLS) {
      this.user.endSession(schools[ids[0]]);
      delete schools[ids[0]];
    }
    this.store.set('schools', { ...schools, [id]: snapshot });
  }

  /** Updates the copy of the current school, for example with the announcements that the user has read. */
  private saveChanges(): void {
    const schools = this.store.get('schools');
    const snapshot = this.snapshot();
    const { current_school_id: id } = snapshot;
    if (!schools || !(id in schools)) return;
    if (!snapshot.accesstoken) for (const key of SIGNED_IN_KEYS) delete snapshot[key];
    this.store.set('schools', { ...schools, [id]: snapshot });
  }

  private snapshot(): SavedSchool {
    const keys = this.store
      .keys()
      .filter((key) => !PHONE_KEYS.includes(key) && !LEARNING_KEYS.includes(key));
    return Object.fromEntries(keys.map((key) => [key, this.store.get(key)])) as SavedSchool;
  }

  /** Removes a saved school. The user is also signed out of the current school, and no school is open then. */
  removeLoggedInSchool(id: Id): void {
    this.saveChanges();
    const removed = this.store.get('schools')?.[id];
    if (removed && !sameId(id, this.store.get('current_school_id'))) this.user.endSession(removed);
    this.user.logout();
    const { [id]: _, ...others } = this.store.get('schools') ?? {};
    this.store.clear(PHONE_KEYS);
    this.store.set('schools', others);
    // The app may still use the language of the removed school.
    void this.language.apply();
  }
}

/** Adds the default pictures if the directory has none. */
function withPictures(reply: DirectoryReply): DirectoryReply {
  if (!reply.schools?.length || reply.schools[0].cover_url) return reply;
  const folder = `${AppSettings.SCHOOL_ASSETS_URL}/multischool_mobile_temp_assets/${AppSettings.PACKAGE_NAME}`;
  const schools = reply.schools.map((school) => ({
    ...school,
    logo_profile_url: `${folder}/${school.id}/logo.png`,
    logo_thumb_url: `${folder}/${school.id}/logo.png`,
    cover_url: `${folder}/${school.id}/cover.jpg`,
  }));
  return { ...reply, schools };
}
