/*
 * Turns a record of addresses and import callbacks into lazy routes, and adds the modal routes
 * after them. The router looks for the key that matches an address, calls its callback and
 * continues with the routes that the import delivers. A callback either returns the import itself,
 * of which the router takes the default export, or picks a named export with `then` where one file
 * holds several pages. Other shell code repeats some of these addresses as plain strings, such as
 * `isBeforeSignIn`, `BackButton` and `Connection`, so a renamed key must change there too.
 */
import { LoadChildrenCallback, Routes } from '@angular/router';
import { modalRoutes } from './modal.routes';

/** All pages except those in `first.routes.ts`, by address. The code of a page loads at the first visit. */
const pages: Record<string, LoadChildrenCallback> = {
  // The offline page and the welcome slides
  errors: () => import('./errors/errors.page'),
  // `isBeforeSignIn` lists this key, so the page has no side menu, and a signed-out user may
  // return to it with the browser's back button. If no page is below it, the phone's back button
  // asks whether to leave the app.
  walkthrough: () => import('./walkthrough/walkthrough.page'),

  // Sign-in and school selection
  'login-email': () => import('../signin/login-email/login-email.page'),
  'demo-login-email': () => import('../signin/demo-login-email/demo-login-email.page'),
  'login-confirmation': () => import('../signin/login-confirmation/login-confirmation.page'),
  // While the address begins with `/login`, `/demo-login` or `/otp`, `Companions` loads home's
  // code in advance. Its pattern has no end anchor, so `/login-email` and `/login-confirmation`
  // count as well. A sign-in page with another beginning, such as `/two-factor-login-page`,
  // doesn't start this loading.
  login: () => import('../signin/login/login.page'),
  'otp-email': () => import('../signin/otp-email/otp-email.page'),
  // The router compares whole segments, so `/otp-email` doesn't match this key although it begins
  // alike. The order of such neighbours doesn't matter.
  otp: () => import('../signin/otp/otp.page'),
  'two-factor-login-page': () => import('../signin/two-factor-login/two-factor-login.page'),
  'change-password': () => import('../signin/change-password/change-password.page'),
  'school-search': () => import('../signin/school-search/school-search.page'),
  'school-login': () => import('../signin/school-login/school-login.page'),
  'schools-list': () => import('../signin/schools-list/schools-list.page'),

  // Home, profile, notifications and school information
  'static-page/:id': () => import('../home/static-page/static-page.page'),
  'contact-admin': () => import('../home/contact-admin/contact-admin.page'),
  'my-profile': () => import('../home/my-profile/my-profile.page'),
  // This is `/home`, a different address from `/tabs/home`. The tables in `BackButton` name only
  // the latter, so with no page below, the phone's back button leads from here to the default
  // `/tabs` and doesn't offer to leave the app.
  home: () => import('../home/home/home.page'),
  // `isBeforeSignIn` doesn't list this page, so if the browser's back button brings a signed-out
  // user here, `Companions` publishes `user:logout`.
  account: () => import('../home/account/account.page'),
  'notification/:count': () => import('../home/notification/notification.page'),
  'my-institution': () => import('../home/my-institution/my-institution.page'),
  // Upper and lower case matter to the router, so the address needs exactly this spelling.
  // `notification/:count` can't catch it, because that key needs `notification` as a whole segment
  // and a second segment after it.
  notificationSetting: () => import('../home/notification-preference/notification-preference.page'),

  // News, events, gallery and comments
  announcements: () => import('../news/announcements/announcements.page'),
  'announcements-details': () => import('../news/announcements-details/announcements-details.page'),
  events: () => import('../news/events/events.page'),
  gallery: () => import('../news/gallery/gallery.page'),
  'albums/:id': () => import('../news/albums/albums.page'),
  'lightbox-image': () => import('../news/lightbox-image/lightbox-image.page'),
  'comments-reply-section': () => import('../comments/reply.page'),

  // Attendance marking and class views
  'my-class': () => import('../attendance/classes/my-class/my-class.page'),
  'student-class': () => import('../attendance/classes/student-class/student-class.page'),
  subjects: () => import('../attendance/classes/subjects/subjects.page'),
  timetable: () => import('../attendance/classes/timetable/timetable.page'),
  students: () => import('../attendance/classes/students/students.page'),
  'batch-subjects': () => import('../attendance/classes/subjects/batch-subjects.page'),
  'academic-days': () => import('../attendance/older-register/academic-days.page'),
  'students-list': () => import('../attendance/older-register/students-list.page'),
  'subjects-list': () => import('../attendance/marking/subjects-list/subjects-list.page'),
  'subject-absentees-list': () =>
    import('../attendance/older-register/subject-absentees-list.page'),
  'attendance-filter': () =>
    import('../attendance/marking/attendance-filter/attendance-filter.page'),
  'notification-status': () =>
    import('../attendance/marking/notification-status/notification-status.page'),
  'mark-attendance': () => import('../attendance/marking/mark-attendance/mark-attendance.page'),

  // Attendance reports
  'student-attendance': () =>
    import('../attendance/reports/student-attendance/student-attendance.page'),
  'student-attendance-details': () =>
    import('../attendance/reports/student-attendance-details/student-attendance-details.page'),
  'attendance-report': () => import('../attendance/older-register/attendance-report.page'),
  'report-students-list': () => import('../attendance/older-register/report-students-list.page'),
  'report-subjects-list': () =>
    import('../attendance/reports/report-subjects-list/report-subjects-list.page'),
  'report-subject-students-list': () =>
    import('../attendance/older-register/report-subject-students-list.page'),
  'mark-attendance-report': () =>
    import('../attendance/reports/mark-attendance-report/mark-attendance-report.page'),

  // Assignments
  assignments: () => import('../assignments/assignments/assignments.page'),
  'assignment-create': () => import('../assignments/assignment-create/assignment-create.page'),
  'assignment-details': () => import('../assignments/assignment-details/assignment-details.page'),
  'assignment-response-create': () =>
    import('../assignments/assignment-response-create/assignment-response-create.page'),
  'assignment-response-details/:id': () =>
    import('../assignments/assignment-response-details/assignment-response-details.page'),
  'assignment-reports': () => import('../assignments/assignment-reports/assignment-reports.page'),
  assignmentLogs: () => import('../assignments/assignment-logs/assignment-logs.page'),

  // Exams and gradebook
  'exam-reports': () => import('../exams/reports/exam-reports.page'),
  'online-exam': () => import('../exams/online/online-exam.page'),
  'exam-results': () => import('../exams/online/exam-results.page'),
  'exam-answer-sheet/:examId': () => import('../exams/online/exam-answer-sheet.page'),
  'exam-details/:examId': () => import('../exams/online/exam-details.page'),
  gradebook: () => import('../exams/gradebook/courses/gradebook.page'),
  terms: () => import('../exams/gradebook/terms/terms.page'),
  // `/exam-details/7` doesn't lead here: its first segment is `exam-details`, so it matches
  // `exam-details/:examId` and sets `examId` to the text `7`. Through
  // `withComponentInputBinding()`, a page can receive this value as an input of the same name.
  exam: () => import('../exams/gradebook/exam/exam.page'),
  markEntry: () => import('../exams/gradebook/markentry/markentry.page'),

  // Fees and payments
  fees: () => import('../fees/fees/fees.page'),
  'pay-all-fees': () => import('../fees/pay-all-fees/pay-all-fees.page'),
  'fees-details': () => import('../fees/fees-details/fees-details.page'),
  'transaction-details': () => import('../fees/transaction-details/transaction-details.page'),

  // Leave
  'my-leave': () => import('../leave/my-leave/my-leave.page'),
  'apply-leave/:type': () => import('../leave/apply-leave/apply-leave.page'),
  'leave-details': () => import('../leave/leave-details/leave-details.page'),
  'leave-requests': () => import('../leave/leave-requests/leave-requests.page'),
  'leave-requests-details': () =>
    import('../leave/leave-requests-details/leave-requests-details.page'),

  // Gate management
  'gate-management': () => import('../gate/gate-management/gate-management.page'),
  'user-details': () => import('../gate/user-details/user-details.page'),
  'user-entry': () => import('../gate/forms/gate-form.page').then((m) => m.UserEntryPageModule),
  'gate-pass': () => import('../gate/forms/gate-form.page').then((m) => m.GatePassPageModule),
  'user-visit': () => import('../gate/forms/gate-form.page').then((m) => m.UserVisitPageModule),
  'gatemanagement-reports': () => import('../gate/reports/gate-management-reports.page'),
  scan: () => import('../gate/scan/scan.page'),

  // Analytics and reports
  'admin-reports': () => import('../reports/overview/analytics-and-reports.page'),
  'student-report': () =>
    import('../reports/absentee-report/absentee-report.page').then(
      (m) => m.StudentReportPageModule,
    ),
  'employee-report': () =>
    import('../reports/absentee-report/absentee-report.page').then(
      (m) => m.EmployeeReportPageModule,
    ),
  'collected-fee-report': () => import('../reports/fee-reports/collected-fee-report.page'),
  'student-wise-report': () => import('../reports/fee-reports/student-wise-report.page'),
  'income-report': () => import('../reports/income-report/income-report.page'),
  'admission-report': () => import('../reports/admission-report/admission-report.page'),

  // Student documents
  'student-document': () => import('../documents/student-document/student-document.page'),
  'student-doc-edit': () => import('../documents/student-doc-edit/student-doc-edit.page'),
  'student-doc-search': () => import('../documents/student-doc-search/student-doc-search.page'),
  'students-document-all-search': () =>
    import('../documents/students-document-all-search/students-document-all-search.page'),

  // Library and transport
  transport: () => import('../transport/transport/transport.page'),
  track: () => import('../transport/track/track.page'),
  // Only the first segment has to match: `/library/x` would come here too, with `x` left for the
  // page's own routes, while `/library-search` has its own key.
  library: () => import('../library/library/library.page'),
  'library-search': () => import('../library/library-search/library-search.page'),
  'library-books': () => import('../library/library-books/library-books.page'),
};

/**
 * Each pair becomes one route: `fees` and its callback give `{ path: 'fees', loadChildren }`.
 * `Object.entries` keeps the order in which these keys are written, and the router takes the first
 * route that fits, so it tries the pages before `modalRoutes`. Without a `pathMatch`, a key
 * matches the beginning of an address, and the loaded routes must match what remains, even if that
 * is nothing.
 */
const routes: Routes = [
  ...Object.entries(pages).map(([path, loadChildren]) => ({ path, loadChildren })),
  ...modalRoutes,
];
/**
 * As a default export, the list can be loaded by a `loadChildren` callback that returns the plain
 * import, like the pages above.
 */
export default routes;
