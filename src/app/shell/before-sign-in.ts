const PAGES = [
  'errors',
  'walkthrough',
  'tutorial',
  'school-login',
  'school-search',
  'schools-list',
  'login',
  'login-email',
  'demo-login-email',
  'login-confirmation',
  'otp',
  'otp-email',
  'two-factor-login-page',
  'change-password',
  'contact-admin',
];

/** Pages that stand by themselves: without a side menu, and no place for a launch to return to. */
export const isBeforeSignIn = (address: string): boolean =>
  PAGES.includes(address.split(/[/?#]/)[1]);
