import { isSet } from '../core/http/reply';

/** What a launch finds in the store. */
export interface StoredState {
  /** Set by the first sign-in of a build for many schools. */
  is_first_launch?: unknown;
  accesstoken?: string;
  passwordResetRequired?: unknown;
  /** The saved schools by id. */
  schools?: object;
}

interface FirstScreen {
  address: string;
  /** Nothing that an earlier user or build left behind may stay. */
  emptyStore?: true;
}

export function firstScreen(manySchools: boolean, stored: StoredState): FirstScreen {
  const signedInBefore = !!stored.is_first_launch;
  if (manySchools && !signedInBefore) return { address: '/walkthrough', emptyStore: true };
  // Only a build for many schools sets the mark: its store is of no use here.
  if (!manySchools && signedInBefore) return { address: '/tutorial', emptyStore: true };
  if (stored.accesstoken)
    return { address: isSet(stored.passwordResetRequired) ? '/change-password' : '/tabs' };
  if (!manySchools) return { address: '/tutorial' };
  return { address: schoolChoice(stored.schools) };
}

/** Where the user of a build for many schools says which one he means. */
export const schoolChoice = (saved: object = {}) =>
  Object.keys(saved).length ? '/schools-list' : '/school-login';
