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

/** Whether a page comes before the sign-in is complete. It has no side menu, and a reload doesn't return to it. */
export const isBeforeSignIn = (address: string): boolean =>
  PAGES.includes(address.split(/[/?#]/)[1]);
