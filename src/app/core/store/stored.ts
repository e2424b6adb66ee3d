import { Learner } from '../models/learning';
import { Id } from '../models/model';
import { Account, Login } from '../user/accounts';

/** Every key of `PersistentStore`, with what lies under it; features add theirs here. */
export interface Stored {
  // Who is signed in

  /** Goes with each request to the school; a ward's has his id behind it. */
  accesstoken: string;
  /** The logins of the last sign-in. */
  accesstokens: Login[];
  /** Whom the user can change to with them. */
  accounts: Account[];
  /** As the server calls it: see `roleOf`. */
  userrole: string;
  /** The current profile: the employee, the student, or the guardian's selected ward. */
  userid: Id;
  /** The login's own user, also while a ward is selected. */
  master_id: Id;
  username: string;
  /** The record of the current profile: an `Account` after a sign-in, with all details once home has loaded them. */
  user: object;
  /** As the server says it: see `isSet`. */
  passwordResetRequired: unknown;
  /** What the user may do with students' documents: "admin" may change them. */
  role: string;

  // His sign-in at the learning service

  vobly_token: string;
  vobly_refresh_token: string;
  vobly_user: Learner;
  /** From the school: with it the app gets the first two. */
  mobiletoken_vobly: string;

  // The current school

  /** Its name in addresses, by which its server knows it. */
  current_school: string;
  current_school_id: Id;
  /** Its web address in the directory of schools. */
  domain: string;
  SCHOOL_NAME: string;
  SCHOOL_ADDRESS: string;
  SCHOOL_WEBSITE: string;
  /** The sign before amounts. */
  SCHOOL_CURRENCY: string;
  /** The school's own language, and whether it runs from right to left. */
  locale: string;
  rtl: unknown;
  logo_profile_url: string;
  logo_thumb_url: string;
  cover_url: string;
  /** Whether a sign-in needs a code, and whether that comes by SMS. */
  '2fa_enabled': unknown;
  sms_otp_enabled: unknown;
  /** Which features are open to the user, as home has last heard it. */
  links: Record<string, DashboardLink | undefined>;

  // Pages

  /** What was opened, for each user of the phone: see `readMark`. */
  announcements_read: string[];
  /** The order of students in the older registers. */
  attendance_sort_type: { name: string; value: number };

  /** When a student's payment page was last opened, and what was due in all: see `AwaitedPayments`. */
  awaited_payments: Record<string, { at: number; due?: string }>;

  // The phone and its user, whatever the school

  /** What the push service knows the phone by. */
  device: DeviceRecord;
  /** The language that the user has chosen himself. */
  user_preferred_locale: string;
  /** The question for a language has been asked. */
  first_launch_lang_dialog_shown: true;
  /** Somebody has signed in, in a build for many schools. */
  is_first_launch: true;
  schools: SavedSchools;
}

/** What the school's server says of a feature: only an exact `false` switches anything off. */
export interface DashboardLink {
  access?: boolean;
  enabled?: boolean;
  disabledReason?: string;
}

export interface DeviceRecord {
  device_id: string;
  device_type: string;
}

/** Everything that was stored while the school was the current one. */
export type SavedSchool = Partial<Omit<Stored, 'schools'>> &
  Pick<Stored, 'current_school' | 'current_school_id'>;

/** By school id. Such keys stand in ascending order, which is the order of the list on the screen. */
export type SavedSchools = Record<Id, SavedSchool>;
