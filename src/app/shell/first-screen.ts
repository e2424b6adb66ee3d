import { isSet } from '../core/http/reply';

/** The stored values that decide which screen opens first. */
export interface StoredState {
  /** True after the first sign-in, despite its name. Only builds for several schools set it. */
  is_first_launch?: unknown;
  accesstoken?: string;
  passwordResetRequired?: unknown;
  /** The saved schools by id. */
  schools?: object;
}

interface FirstScreen {
  address: string;
  /** Delete everything that an earlier user or build has stored. */
  emptyStore?: true;
}

export function firstScreen(manySchools: boolean, stored: StoredState): FirstScreen {
  const signedInBefore = !!stored.is_first_launch;
  if (manySchools && !signedInBefore) return { address: '/walkthrough', emptyStore: true };
  // The values are from a build for several schools. A build for one school can't use them.
  if (!manySchools && signedInBefore) return { address: '/tutorial', emptyStore: true };
  if (stored.accesstoken)
    return { address: isSet(stored.passwordResetRequired) ? '/change-password' : '/tabs' };
  if (!manySchools) return { address: '/tutorial' };
  return { address: schoolChoicePage(stored.schools) };
}

/** The page where users choose their school, in a build for several schools. */
export const schoolChoicePage = (saved: object = {}) =>
  Object.keys(saved).length ? '/schools-list' : '/school-login';
