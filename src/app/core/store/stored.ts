import { Learner } from '../models/learning';
import { Id } from '../models/model';
import { Account, Login } from '../user/accounts';

/** All keys of `PersistentStore`, with the types of their values. Add the keys of a new feature here. */
export interface Stored {
  // The signed-in account

  /** Sent with each request to the school. For a guardian, it names the chosen child: see `tokenText`. */
  accesstoken: string;
  /** The logins of the last sign-in. */
  accesstokens: Login[];
  /** The accounts that the user can switch to with these logins. */
  accounts: Account[];
  /** The server's name for the role. Use `roleOf` to read it. */
  userrole: string;
  /** Id of the employee, the student, or the guardian's chosen child. */
  userid: Id;
  /** Id of the user who has signed in. For a guardian, this is never a child's id. */
  master_id: Id;
  username: string;
  /** The record that belongs to `userid`: first an `Account`, then all details, once home has loaded them. */
  user: object;
  /** A flag of the server. Use `isSet` to read it. */
  passwordResetRequired: unknown;
  /** The user's role for students' documents: "admin" may change them. */
  role: string;

  // The account's sign-in at the learning service

  vobly_token: string;
  vobly_refresh_token: string;
  vobly_user: Learner;
  /** Comes from the school. The app exchanges it for the two tokens above. */
  mobiletoken_vobly: string;

  // The current school

  /** Tells the server which school a request is for: see `SCHOOL_IDENTITY`. */
  current_school: string;
  current_school_id: Id;
  /** The school's web address, from the directory of schools. */
  domain: string;
  SCHOOL_NAME: string;
  SCHOOL_ADDRESS: string;
  SCHOOL_WEBSITE: string;
  /** The currency sign before amounts. */
  SCHOOL_CURRENCY: string;
  /** The school's language, and whether it is written from right to left. */
  locale: string;
  rtl: unknown;
  logo_profile_url: string;
  logo_thumb_url: string;
  cover_url: string;
  /** Whether a sign-in needs a code, and whether the code comes by SMS. */
  '2fa_enabled': unknown;
  sms_otp_enabled: unknown;
  /** The features that the school offers to the user. Home updates them. */
  links: Record<string, DashboardLink | undefined>;

  // Pages

  /** The announcements that each user of the phone has opened: see `readMark`. */
  announcements_read: string[];
  /** The order of students in the older registers. */
  attendance_sort_type: { name: string; value: number };

  /** For each student: when the payment page was opened, and the total that was due then. See `AwaitedPayments`. */
  awaited_payments: Record<string, { at: number; due?: string }>;

  // The phone and its user, for all schools

  /** The phone's address for pushes. */
  device: DeviceRecord;
  /** The language that the user has chosen. */
  user_preferred_locale: string;
  /** Set when the app has offered its languages for the first time. */
  first_launch_lang_dialog_shown: true;
  /** Set after the first sign-in, in a build for several schools. */
  is_first_launch: true;
  schools: SavedSchools;
}

/** The school's settings for a feature. Only an exact `false` hides (`access`) or disables (`enabled`) it. */
export interface DashboardLink {
  access?: boolean;
  enabled?: boolean;
  disabledReason?: string;
}

export interface DeviceRecord {
  device_id: string;
  device_type: string;
}

/** A copy of all values that belong to a school. */
export type SavedSchool = Partial<Omit<Stored, 'schools'>> &
  Pick<Stored, 'current_school' | 'current_school_id'>;

/** The saved schools by id. JavaScript sorts these keys in ascending order, and the list of schools shows them so. */
export type SavedSchools = Record<Id, SavedSchool>;
