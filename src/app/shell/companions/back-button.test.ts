/*
 * Checks where the phone's back button leads from an address, with and without a page below. Each
 * row gives both to `backStep` and expects an address, `go back` or `leave the app`.
 */
import { backStep } from './back-button';

// `/announcements` expects `/tabs` despite a page below, because a fixed target comes before the
// history.
it.each([
  { page: '/errors', below: true, step: 'leave the app' },
  { page: '/announcements', below: true, step: '/tabs' },
  { page: '/student-document', below: true, step: '/tabs/home' },
  { page: '/tabs/home', below: false, step: 'leave the app' },
  { page: '/tabs/home', below: true, step: 'go back' },
  { page: '/school-login', below: false, step: 'leave the app' },
  { page: '/tabs/messages', below: false, step: '/tabs' },
  { page: '/events', below: true, step: 'go back' },
  { page: '/tabs/messages/chat_box', below: false, step: 'go back' },
  { page: '/tabs/home?from=push', below: false, step: 'go back' },
  { page: '/my-institution', below: false, step: '/tabs' },
  { page: '/my-profile', below: true, step: 'go back' },
  { page: '/change-password', below: false, step: '/tutorial' },
])('back on $page, page below: $below: $step', ({ page, below, step }) => {
  expect(backStep(page, below)).toBe(step);
});
