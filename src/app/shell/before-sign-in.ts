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

/** Whether a page belongs to the sign-in or comes before it. It has no side menu, and a reload doesn't return to it. */
export const isBeforeSignIn = (address: string): boolean =>
  PAGES.includes(address.split(/[/?#]/)[1]);
