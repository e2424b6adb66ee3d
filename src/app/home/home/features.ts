import { Role } from '../../core/user/role';
import { Dashboard } from './dashboard';

type Count = [text: string, value: number];

/** A way from the home screen into a feature. */
export interface Feature {
  /** Key of its name. */
  name: string;
  /** Address of its picture. */
  icon: string;
  route: string;
  state?: object;
  /** Its entry in the dashboard's links. */
  link?: string;
  /** Who may have it; everybody, when not given. */
  roles?: Role[];
  isThere?: (dashboard: Dashboard, isEmployee: boolean) => unknown;
  /** What waits there: the key of a text, and the number in it. */
  count?: (dashboard: Dashboard) => Count | undefined;
  /** It has moved to the partner service, for those who have that. */
  archived?: boolean;
}

const STAFF: Role[] = ['employee'];
const FAMILIES: Role[] = ['student', 'guardian'];

const some = (text: string, value?: number | false): Count | undefined =>
  value ? [text, value] : undefined;

const FEATURES: Feature[] = [
  {
    name: 'home.transport',
    icon: 'assets/icon/icon-transport.svg',
    route: '/transport',
    link: 'transport',
    isThere: ({ transport }, isEmployee) => (isEmployee ? transport === true : transport),
  },
  {
    name: 'home.leave_requests',
    icon: 'assets/icon/icon-attendance.svg',
    route: '/leave-requests',
    link: 'leaveRequests',
    roles: STAFF,
    isThere: ({ leaveRequests }) => leaveRequests,
    count: ({ leaveRequests }) => some('home.pending_leave_request', leaveRequests?.pendingCount),
  },
  {
    name: 'home.timetable',
    icon: 'assets/icon/icon-timetable.svg',
    route: '/timetable',
    link: 'timetables',
    count: ({ timetables }) => ['home.available_classes', timetables?.total ?? 0],
  },
  {
    name: 'home.analytics_reports',
    icon: 'assets/icon/icon-analytics.svg',
    route: '/admin-reports',
    link: 'adminReports',
    isThere: ({ adminReports }) => adminReports,
  },
  {
    name: 'home.assignments',
    icon: 'assets/icon/icon-assignments.svg',
    route: '/assignments',
    link: 'assignment',
    isThere: ({ assignment }) => assignment,
    archived: true,
  },
  {
    name: 'home.assignments_logs',
    icon: 'assets/icon/icon-assignment-log.svg',
    route: '/assignmentLogs',
    link: 'assignmentLogs',
    roles: STAFF,
    isThere: ({ assignmentLogs }) => assignmentLogs,
  },
  {
    name: 'library.library',
    icon: 'assets/icon/icon-library.svg',
    route: '/library',
    link: 'library',
    isThere: ({ library }) => library,
  },
  {
    name: 'home.online_exam',
    icon: 'assets/icon/online-exam.svg',
    route: '/online-exam',
    link: 'onlineExam',
    roles: ['student'],
    isThere: ({ onlineExam }) => onlineExam,
    archived: true,
  },
  {
    name: 'home.gradebook',
    icon: 'assets/icon/icon-gradebook.svg',
    route: '/gradebook',
    link: 'gradebook',
    isThere: ({ gradebook }) => gradebook,
  },
  {
    name: 'home.gate_management',
    icon: 'assets/icon/icon-gate.svg',
    route: '/gate-management',
    link: 'gateManagement',
    isThere: ({ gateManagement }) => gateManagement,
  },
  {
    name: 'home.events',
    icon: 'assets/icon/icon-events.svg',
    route: '/events',
    state: { route: true },
    link: 'events',
    isThere: ({ events }) => events,
    count: ({ events }) => some('home.events_count', events?.total),
  },
  {
    name: 'home.attendance',
    icon: 'assets/icon/icon-attendance.svg',
    route: '/attendance-filter',
    link: 'attendances',
    roles: STAFF,
    isThere: ({ studentAttendance }) => studentAttendance === true,
  },
  {
    name: 'home.attendance',
    icon: 'assets/icon/icon-attendance.svg',
    route: '/student-attendance',
    link: 'attendances',
    roles: FAMILIES,
    isThere: ({ attendances }) => attendances,
  },
  {
    name: 'home.fees',
    icon: 'assets/icon/icon-fee.svg',
    route: '/fees',
    link: 'fees',
    roles: FAMILIES,
    count: ({ fees }) => some('home.due_count', fees),
  },
  {
    name: 'home.announcements',
    icon: 'assets/icon/icon-announcement.svg',
    route: '/announcements',
    link: 'announcements',
    isThere: ({ news }) => news,
  },
  {
    name: 'home.my_subjects',
    icon: 'assets/icon/icon-subject.svg',
    route: '/subjects',
    link: 'mySubjects',
    roles: FAMILIES,
    isThere: ({ mySubjects }) => mySubjects,
  },
  {
    name: 'home.my_leaves',
    icon: 'assets/icon/icon-attendance.svg',
    route: '/my-leave',
    link: 'myLeaves',
    roles: STAFF,
  },
  {
    name: 'home.gallery',
    icon: 'assets/icon/icon-gallery.svg',
    route: '/gallery',
    link: 'gallery',
    isThere: ({ gallery }) => gallery,
    // `true`: there are albums, but none that is new.
    count: ({ gallery }) => (gallery === true ? undefined : some('home.new_album_count', gallery)),
  },
  {
    name: 'home.exam_reports',
    icon: 'assets/icon/icon-exam.svg',
    route: '/exam-reports',
    link: 'examReports',
    roles: FAMILIES,
  },
  {
    name: 'home.studentDocuments',
    icon: 'assets/icon/student-document3.svg',
    route: '/student-document',
    roles: FAMILIES,
    isThere: ({ studentDocuments }) => studentDocuments,
  },
];

/** The features that a user has, in the order of the screen. */
export const featuresOf = (dashboard: Dashboard, role: Role): Feature[] =>
  FEATURES.filter(
    ({ roles, isThere }) =>
      (!roles || roles.includes(role)) && (!isThere || isThere(dashboard, role === 'employee')),
  );

export const featuresAt = (address: string): Feature[] =>
  FEATURES.filter(({ route }) => route === address);
