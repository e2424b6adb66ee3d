import { Routes } from '@angular/router';

/** Every address of the app but the two of `first.routes.ts`; a page's code is loaded at its first visit. */
export const routes: Routes = [
  // Before and around the pages
  {
    path: 'errors',
    loadChildren: () => import('./errors/errors.page').then((m) => m.ErrorsPageModule),
  },
  {
    path: 'walkthrough',
    loadChildren: () =>
      import('./walkthrough/walkthrough.page').then((m) => m.WalkthroughPageModule),
  },

  // Sign-in and school selection
  {
    path: 'login-email',
    loadChildren: () =>
      import('../signin/login-email/login-email.page').then((m) => m.LoginEmailPageModule),
  },
  {
    path: 'demo-login-email',
    loadChildren: () =>
      import('../signin/demo-login-email/demo-login-email.page').then(
        (m) => m.DemoLoginEmailPageModule,
      ),
  },
  {
    path: 'login-confirmation',
    loadChildren: () =>
      import('../signin/login-confirmation/login-confirmation.page').then(
        (m) => m.LoginConfirmationPageModule,
      ),
  },
  {
    path: 'login',
    loadChildren: () => import('../signin/login/login.page').then((m) => m.LoginPageModule),
  },
  {
    path: 'otp-email',
    loadChildren: () =>
      import('../signin/otp-email/otp-email.page').then((m) => m.OtpEmailPageModule),
  },
  {
    path: 'otp',
    loadChildren: () => import('../signin/otp/otp.page').then((m) => m.OtpPageModule),
  },
  {
    path: 'two-factor-login-page',
    loadChildren: () =>
      import('../signin/two-factor-login/two-factor-login.page').then(
        (m) => m.TwoFactorLoginPagePageModule,
      ),
  },
  {
    path: 'change-password',
    loadChildren: () =>
      import('../signin/change-password/change-password.page').then(
        (m) => m.ChangePasswordPageModule,
      ),
  },
  {
    path: 'school-search',
    loadChildren: () =>
      import('../signin/school-search/school-search.page').then((m) => m.SchoolSearchPageModule),
  },
  {
    path: 'school-login',
    loadChildren: () =>
      import('../signin/school-login/school-login.page').then((m) => m.SchoolLoginPageModule),
  },
  {
    path: 'schools-list',
    loadChildren: () =>
      import('../signin/schools-list/schools-list.page').then((m) => m.SchoolsListPageModule),
  },

  // Home, profile, notifications and school information
  {
    path: 'static-page/:id',
    loadChildren: () =>
      import('../home/static-page/static-page.page').then((m) => m.StaticPagePageModule),
  },
  {
    path: 'contact-admin',
    loadChildren: () =>
      import('../home/contact-admin/contact-admin.page').then((m) => m.ContactAdminPageModule),
  },
  {
    path: 'my-profile',
    loadChildren: () =>
      import('../home/my-profile/my-profile.page').then((m) => m.MyProfilePageModule),
  },
  {
    path: 'home',
    loadChildren: () => import('../home/home/home.page').then((m) => m.HomePageModule),
  },
  {
    path: 'account',
    loadChildren: () => import('../home/account/account.page').then((m) => m.AccountPageModule),
  },
  {
    path: 'notification/:count',
    loadChildren: () =>
      import('../home/notification/notification.page').then((m) => m.NotificationPageModule),
  },
  {
    path: 'my-institution',
    loadChildren: () =>
      import('../home/my-institution/my-institution.page').then((m) => m.MyInstitutionPageModule),
  },
  {
    path: 'notificationSetting',
    loadChildren: () =>
      import('../home/notification-preference/notification-preference.page').then(
        (m) => m.NotificationPreferencePageModule,
      ),
  },

  // News, events, gallery and comments
  {
    path: 'announcements',
    loadChildren: () =>
      import('../news/announcements/announcements.page').then((m) => m.AnnouncementsPageModule),
  },
  {
    path: 'announcements-details',
    loadChildren: () =>
      import('../news/announcements-details/announcements-details.page').then(
        (m) => m.AnnouncementsDetailsPageModule,
      ),
  },
  {
    path: 'events',
    loadChildren: () => import('../news/events/events.page').then((m) => m.EventsPageModule),
  },
  {
    path: 'event-modal',
    loadChildren: () =>
      import('../news/event-modal/event-modal.page').then((m) => m.EventModalPageModule),
  },
  {
    path: 'gallery',
    loadChildren: () => import('../news/gallery/gallery.page').then((m) => m.GalleryPageModule),
  },
  {
    path: 'albums/:id',
    loadChildren: () => import('../news/albums/albums.page').then((m) => m.AlbumsPageModule),
  },
  {
    path: 'lightbox-image',
    loadChildren: () =>
      import('../news/lightbox-image/lightbox-image.page').then((m) => m.LightBoxImagePageModule),
  },
  {
    path: 'comments-reply-section',
    loadChildren: () => import('../comments/reply.page').then((m) => m.ReplyModule),
  },

  // Attendance marking and class views
  {
    path: 'my-class',
    loadChildren: () =>
      import('../attendance/classes/my-class/my-class.page').then((m) => m.MyClassPageModule),
  },
  {
    path: 'student-class',
    loadChildren: () =>
      import('../attendance/classes/student-class/student-class.page').then(
        (m) => m.StudentClassPageModule,
      ),
  },
  {
    path: 'subjects',
    loadChildren: () =>
      import('../attendance/classes/subjects/subjects.page').then((m) => m.SubjectsPageModule),
  },
  {
    path: 'timetable',
    loadChildren: () =>
      import('../attendance/classes/timetable/timetable.page').then((m) => m.TimetablePageModule),
  },
  {
    path: 'students',
    loadChildren: () =>
      import('../attendance/classes/students/students.page').then((m) => m.StudentsPageModule),
  },
  {
    path: 'batch-subjects',
    loadChildren: () =>
      import('../attendance/classes/subjects/batch-subjects.page').then(
        (m) => m.BatchSubjectsPageModule,
      ),
  },
  {
    path: 'academic-days',
    loadChildren: () =>
      import('../attendance/older-register/academic-days.page').then(
        (m) => m.AcademicDaysPageModule,
      ),
  },
  {
    path: 'students-list',
    loadChildren: () =>
      import('../attendance/older-register/students-list.page').then(
        (m) => m.StudentsListPageModule,
      ),
  },
  {
    path: 'subjects-list',
    loadChildren: () =>
      import('../attendance/marking/subjects-list/subjects-list.page').then(
        (m) => m.SubjectsListPageModule,
      ),
  },
  {
    path: 'subject-absentees-list',
    loadChildren: () =>
      import('../attendance/older-register/subject-absentees-list.page').then(
        (m) => m.SubjectAbsenteesListPageModule,
      ),
  },
  {
    path: 'attendance-filter',
    loadChildren: () =>
      import('../attendance/marking/attendance-filter/attendance-filter.page').then(
        (m) => m.AttendanceFilterPageModule,
      ),
  },
  {
    path: 'notification-status',
    loadChildren: () =>
      import('../attendance/marking/notification-status/notification-status.page').then(
        (m) => m.NotificationStatusPageModule,
      ),
  },
  {
    path: 'mark-attendance',
    loadChildren: () =>
      import('../attendance/marking/mark-attendance/mark-attendance.page').then(
        (m) => m.MarkAttendancePageModule,
      ),
  },

  // Attendance reports
  {
    path: 'student-attendance',
    loadChildren: () =>
      import('../attendance/reports/student-attendance/student-attendance.page').then(
        (m) => m.StudentAttendancePageModule,
      ),
  },
  {
    path: 'student-attendance-details',
    loadChildren: () =>
      import('../attendance/reports/student-attendance-details/student-attendance-details.page').then(
        (m) => m.StudentAttendanceDetailsPageModule,
      ),
  },
  {
    path: 'attendance-report',
    loadChildren: () =>
      import('../attendance/older-register/attendance-report.page').then(
        (m) => m.AttendanceReportPageModule,
      ),
  },
  {
    path: 'report-students-list',
    loadChildren: () =>
      import('../attendance/older-register/report-students-list.page').then(
        (m) => m.ReportStudentsListPageModule,
      ),
  },
  {
    path: 'report-subjects-list',
    loadChildren: () =>
      import('../attendance/reports/report-subjects-list/report-subjects-list.page').then(
        (m) => m.ReportSubjectsListPageModule,
      ),
  },
  {
    path: 'report-subject-students-list',
    loadChildren: () =>
      import('../attendance/older-register/report-subject-students-list.page').then(
        (m) => m.ReportSubjectStudentsListPageModule,
      ),
  },
  {
    path: 'mark-attendance-report',
    loadChildren: () =>
      import('../attendance/reports/mark-attendance-report/mark-attendance-report.page').then(
        (m) => m.MarkAttendanceReportPageModule,
      ),
  },

  // Assignments
  {
    path: 'assignments',
    loadChildren: () =>
      import('../assignments/assignments/assignments.page').then((m) => m.AssignmentsPageModule),
  },
  {
    path: 'assignment-create',
    loadChildren: () =>
      import('../assignments/assignment-create/assignment-create.page').then(
        (m) => m.AssignmentCreatePageModule,
      ),
  },
  {
    path: 'attendees-selection',
    loadChildren: () =>
      import('../assignments/assignment-create/attendees-selection').then(
        (m) => m.AttendeesSelectionComponentModule,
      ),
  },
  {
    path: 'assignment-details',
    loadChildren: () =>
      import('../assignments/assignment-details/assignment-details.page').then(
        (m) => m.AssignmentDetailsPageModule,
      ),
  },
  {
    path: 'assignment-response-create',
    loadChildren: () =>
      import('../assignments/assignment-response-create/assignment-response-create.page').then(
        (m) => m.AssignmentResponseCreatePageModule,
      ),
  },
  {
    path: 'assignment-response-details/:id',
    loadChildren: () =>
      import('../assignments/assignment-response-details/assignment-response-details.page').then(
        (m) => m.AssignmentResponseDetailsPageModule,
      ),
  },
  {
    path: 'assignment-reports',
    loadChildren: () =>
      import('../assignments/assignment-reports/assignment-reports.page').then(
        (m) => m.AssignmentReportsPageModule,
      ),
  },
  {
    path: 'assignmentLogs',
    loadChildren: () =>
      import('../assignments/assignment-logs/assignment-logs.page').then(
        (m) => m.AssginmentLogsPageModule,
      ),
  },

  // Exams and gradebook
  {
    path: 'exam-reports',
    loadChildren: () =>
      import('../exams/reports/exam-reports.page').then((m) => m.ExamReportsPageModule),
  },
  {
    path: 'online-exam',
    loadChildren: () =>
      import('../exams/online/online-exam.page').then((m) => m.OnlineExamPageModule),
  },
  {
    path: 'exam-results',
    loadChildren: () =>
      import('../exams/online/exam-results.page').then((m) => m.OnlineExamResultsPageModule),
  },
  {
    path: 'exam-answer-sheet/:examId',
    loadChildren: () =>
      import('../exams/online/exam-answer-sheet.page').then(
        (m) => m.OnlineExamAnswersheetPageModule,
      ),
  },
  {
    path: 'exam-details/:examId',
    loadChildren: () =>
      import('../exams/online/exam-details.page').then((m) => m.ExamDetailsPageModule),
  },
  {
    path: 'gradebook',
    loadChildren: () =>
      import('../exams/gradebook/courses/gradebook.page').then((m) => m.GradebookPageModule),
  },
  {
    path: 'terms',
    loadChildren: () =>
      import('../exams/gradebook/terms/terms.page').then((m) => m.TermsPageModule),
  },
  {
    path: 'exam',
    loadChildren: () => import('../exams/gradebook/exam/exam.page').then((m) => m.ExamPageModule),
  },
  {
    path: 'markEntry',
    loadChildren: () =>
      import('../exams/gradebook/markentry/markentry.page').then((m) => m.MarkentryPageModule),
  },

  // Fees and payments
  {
    path: 'fees',
    loadChildren: () => import('../fees/fees/fees.page').then((m) => m.FeesPageModule),
  },
  {
    path: 'pay-all-fees',
    loadChildren: () =>
      import('../fees/pay-all-fees/pay-all-fees.page').then((m) => m.PayAllFeesPageModule),
  },
  {
    path: 'fees-details',
    loadChildren: () =>
      import('../fees/fees-details/fees-details.page').then((m) => m.FeesDetailsPageModule),
  },
  {
    path: 'transaction-details',
    loadChildren: () =>
      import('../fees/transaction-details/transaction-details.page').then(
        (m) => m.TransactionDetailsPageModule,
      ),
  },

  // Leave
  {
    path: 'my-leave',
    loadChildren: () => import('../leave/my-leave/my-leave.page').then((m) => m.MyLeavePageModule),
  },
  {
    path: 'apply-leave/:type',
    loadChildren: () =>
      import('../leave/apply-leave/apply-leave.page').then((m) => m.ApplyLeavePageModule),
  },
  {
    path: 'leave-details',
    loadChildren: () =>
      import('../leave/leave-details/leave-details.page').then((m) => m.LeaveDetailsPageModule),
  },
  {
    path: 'leave-requests',
    loadChildren: () =>
      import('../leave/leave-requests/leave-requests.page').then((m) => m.LeaveRequestsPageModule),
  },
  {
    path: 'leave-requests-details',
    loadChildren: () =>
      import('../leave/leave-requests-details/leave-requests-details.page').then(
        (m) => m.LeaveRequestsDetailsPageModule,
      ),
  },

  // Gate management
  {
    path: 'gate-management',
    loadChildren: () =>
      import('../gate/gate-management/gate-management.page').then(
        (m) => m.GateManagementPageModule,
      ),
  },
  {
    path: 'user-details',
    loadChildren: () =>
      import('../gate/user-details/user-details.page').then((m) => m.UserDetailsPageModule),
  },
  {
    path: 'user-entry',
    loadChildren: () => import('../gate/forms/gate-form.page').then((m) => m.UserEntryPageModule),
  },
  {
    path: 'gate-pass',
    loadChildren: () => import('../gate/forms/gate-form.page').then((m) => m.GatePassPageModule),
  },
  {
    path: 'user-visit',
    loadChildren: () => import('../gate/forms/gate-form.page').then((m) => m.UserVisitPageModule),
  },
  {
    path: 'gatemanagement-reports',
    loadChildren: () =>
      import('../gate/reports/gate-management-reports.page').then(
        (m) => m.GateManagementReportsPageModule,
      ),
  },
  {
    path: 'gate-reports-filter',
    loadChildren: () =>
      import('../gate/reports/gate-reports-filter.page').then((m) => m.GateReportsFilterPageModule),
  },
  {
    path: 'filter-modal',
    loadChildren: () =>
      import('../gate/gate-management/filter-modal.page').then((m) => m.FilterModalPageModule),
  },
  {
    path: 'choose-person',
    loadChildren: () =>
      import('../gate/visitor/choose-person.page').then((m) => m.ChoosePersonPageModule),
  },
  {
    path: 'add-visitor',
    loadChildren: () =>
      import('../gate/visitor/add-visitor.page').then((m) => m.AddVisitorPageModule),
  },
  {
    path: 'otp-modal',
    loadChildren: () => import('../gate/visitor/otp-modal.page').then((m) => m.OtpModalPageModule),
  },
  {
    path: 'scan',
    loadChildren: () => import('../gate/scan/scan.page').then((m) => m.ScanPageModule),
  },

  // Analytics and reports
  {
    path: 'admin-reports',
    loadChildren: () =>
      import('../reports/overview/analytics-and-reports.page').then(
        (m) => m.AnalyticsAndReportsPageModule,
      ),
  },
  {
    path: 'student-report',
    loadChildren: () =>
      import('../reports/attendance-report/attendance-report.page').then(
        (m) => m.StudentReportPageModule,
      ),
  },
  {
    path: 'employee-report',
    loadChildren: () =>
      import('../reports/attendance-report/attendance-report.page').then(
        (m) => m.EmployeeReportPageModule,
      ),
  },
  {
    path: 'collected-fee-report',
    loadChildren: () =>
      import('../reports/fee-reports/collected-fee-report.page').then(
        (m) => m.CollectedFeeReportPageModule,
      ),
  },
  {
    path: 'student-wise-report',
    loadChildren: () =>
      import('../reports/fee-reports/student-wise-report.page').then(
        (m) => m.StudentWiseReportPageModule,
      ),
  },
  {
    path: 'income-report',
    loadChildren: () =>
      import('../reports/income-report/income-report.page').then((m) => m.IncomeReportPageModule),
  },
  {
    path: 'admission-report',
    loadChildren: () =>
      import('../reports/admission-report/admission-report.page').then(
        (m) => m.AdmissionReportPageModule,
      ),
  },

  // Student documents
  {
    path: 'student-document',
    loadChildren: () =>
      import('../documents/student-document/student-document.page').then(
        (m) => m.StudentDocumentPageModule,
      ),
  },
  {
    path: 'student-doc-edit',
    loadChildren: () =>
      import('../documents/student-doc-edit/student-doc-edit.page').then(
        (m) => m.StudentDocEditPageModule,
      ),
  },
  {
    path: 'student-doc-search',
    loadChildren: () =>
      import('../documents/student-doc-search/student-doc-search.page').then(
        (m) => m.StudentDocSearchPageModule,
      ),
  },
  {
    path: 'students-document-all-search',
    loadChildren: () =>
      import('../documents/students-document-all-search/students-document-all-search.page').then(
        (m) => m.StudentsDocumentAllSearchPageModule,
      ),
  },
  {
    path: 'student-document-preview',
    loadChildren: () =>
      import('../documents/student-document-preview/student-document-preview.page').then(
        (m) => m.StudentDocumentPreviewPageModule,
      ),
  },

  // Library and transport
  {
    path: 'transport',
    loadChildren: () =>
      import('../transport/transport/transport.page').then((m) => m.TransportPageModule),
  },
  {
    path: 'track',
    loadChildren: () => import('../transport/track/track.page').then((m) => m.TrackPageModule),
  },
  {
    path: 'library',
    loadChildren: () => import('../library/library/library.page').then((m) => m.LibraryPageModule),
  },
  {
    path: 'library-search',
    loadChildren: () =>
      import('../library/library-search/library-search.page').then(
        (m) => m.LibrarySearchPageModule,
      ),
  },
  {
    path: 'library-books',
    loadChildren: () =>
      import('../library/library-books/library-books.page').then((m) => m.LibraryBooksPageModule),
  },
];
