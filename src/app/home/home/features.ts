import { Role } from '../../core/user/role';
import { Dashboard } from './dashboard';

type Count = [text: string, value: number];

/** A feature that the home page links to. */
export interface Feature {
  /** The text key of its name. */
  name: string;
  /** The address of its picture. */
  icon: string;
  route: string;
  state?: object;
  /** Its key in the dashboard's `links`. */
  link?: string;
  /** The roles that can have the feature. Default: all. */
  roles?: Role[];
  isAvailable?: (dashboard: Dashboard, isEmployee: boolean) => unknown;
  /** The badge: the key of a text, and the number in it. */
  count?: (dashboard: Dashboard) => Count | undefined;
  /** For users of the partner's learning service, the feature has moved there. */
  archived?: boolean;
}

const STAFF: Role[] = ['employee'];
const FAMILIES: Role[] = ['student', 'guardian'];

const countIfAny = (text: string, value?: number | false): Count | undefined =>
  value ? [text, value] : undefined;

const FEATURES: Feature[] = [
  {
    name: 'home.transport',
    icon: 'assets/icon/icon-transport.svg',
    route: '/transport',
    link: 'transport',
    isAvailable: ({ transport }, isEmployee) => (isEmployee ? transport === true : transport),
  },
  {
    name: 'home.leave_requests',
    icon: 'assets/icon/icon-attendance.svg',
    route: '/leave-requests',
    link: 'leaveRequests',
    roles: STAFF,
    isAvailable: ({ leaveRequests }) => leaveRequests,
    count: ({ leaveRequests }) =>
      countIfAny('home.pending_leave_request', leaveRequests?.pendingCount),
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
    isAvailable: ({ adminReports }) => adminReports,
  },
  {
    name: 'home.assignments',
    icon: 'assets/icon/icon-assignments.svg',
    route: '/assignments',
    link: 'assignment',
    isAvailable: ({ assignment }) => assignment,
    archived: true,
  },
  {
    name: 'home.assignments_logs',
    icon: 'assets/icon/icon-assignment-log.svg',
    route: '/assignmentLogs',
    link: 'assignmentLogs',
    roles: STAFF,
    isAvailable: ({ assignmentLogs }) => assignmentLogs,
  },
  {
    name: 'library.library',
    icon: 'assets/icon/icon-library.svg',
    route: '/library',
    link: 'library',
    isAvailable: ({ library }) => library,
  },
  {
    name: 'home.online_exam',
    icon: 'assets/icon/online-exam.svg',
    route: '/online-exam',
    link: 'onlineExam',
    roles: ['student'],
    isAvailable: ({ onlineExam }) => onlineExam,
    archived: true,
  },
  {
    name: 'home.gradebook',
    icon: 'assets/icon/icon-gradebook.svg',
    route: '/gradebook',
    link: 'gradebook',
    isAvailable: ({ gradebook }) => gradebook,
  },
  {
    name: 'home.gate_management',
    icon: 'assets/icon/icon-gate.svg',
    route: '/gate-management',
    link: 'gateManagement',
    isAvailable: ({ gateManagement }) => gateManagement,
  },
  {
    name: 'home.events',
    icon: 'assets/icon/icon-events.svg',
    route: '/events',
    state: { route: true },
    link: 'events',
    isAvailable: ({ events }) => events,
    count: ({ events }) => countIfAny('home.events_count', events?.total),
  },
  {
    name: 'home.attendance',
    icon: 'assets/icon/icon-attendance.svg',
    route: '/attendance-filter',
    link: 'attendances',
    roles: STAFF,
    isAvailable: ({ studentAttendance }) => studentAttendance === true,
  },
  {
    name: 'home.attendance',
    icon: 'assets/icon/icon-attendance.svg',
    route: '/student-attendance',
    link: 'attendances',
    roles: FAMILIES,
    isAvailable: ({ attendances }) => attendances,
  },
  {
    name: 'home.fees',
    icon: 'assets/icon/icon-fee.svg',
    route: '/fees',
    link: 'fees',
    roles: FAMILIES,
    count: ({ fees }) => countIfAny('home.due_count', fees),
  },
  {
    name: 'home.announcements',
    icon: 'assets/icon/icon-announcement.svg',
    route: '/announcements',
    link: 'announcements',
    isAvailable: ({ news }) => news,
  },
  {
    name: 'home.my_subjects',
    icon: 'assets/icon/icon-subject.svg',
    route: '/subjects',
    link: 'mySubjects',
    roles: FAMILIES,
    isAvailable: ({ mySubjects }) => mySubjects,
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
    isAvailable: ({ gallery }) => gallery,
    // `true` means that there are albums, but no new ones.
    count: ({ gallery }) =>
      gallery === true ? undefined : countIfAny('home.new_album_count', gallery),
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
    isAvailable: ({ studentDocuments }) => studentDocuments,
  },
];

/** The user's features, in the order of the home page. */
export const featuresOf = (dashboard: Dashboard, role: Role): Feature[] =>
  FEATURES.filter(
    ({ roles, isAvailable }) =>
      (!roles || roles.includes(role)) &&
      (!isAvailable || isAvailable(dashboard, role === 'employee')),
  );

export const featuresAt = (address: string): Feature[] =>
  FEATURES.filter(({ route }) => route === address);
