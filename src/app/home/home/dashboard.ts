import { DashboardLink } from '../../core/store/stored';
import { Model } from '../../core/models/model';
import { TimetablePeriod } from '../../core/models/timetable';

class DashboardEvent extends Model {
  declare title: string;
  declare eventOrigin: string;
  declare eventType: string;
  declare startDate: string;
  declare endDate: string;
}

export class DashboardEvents extends Model {
  declare total: number;
  declare events: DashboardEvent[];

  constructor(record?: object) {
    super(record, { events: DashboardEvent });
  }
}

export class DashboardTimetables extends Model {
  declare total: number;
  declare periods: TimetablePeriod[];

  constructor(record?: object) {
    super(record, { periods: TimetablePeriod });
  }
}

/** The data of the home page. For most features, it only says whether the user has them. */
export class Dashboard extends Model {
  declare notificationSettings?: unknown;
  declare links?: Record<string, DashboardLink | undefined>;
  declare events?: DashboardEvents;
  declare timetables?: DashboardTimetables;
  /** `true`, or the number of new albums. */
  declare gallery?: boolean | number;
  declare transport?: unknown;
  declare news?: unknown;
  declare library?: unknown;
  declare adminReports?: unknown;
  declare assignment?: unknown;
  declare assignmentLogs?: unknown;
  declare onlineExam?: unknown;
  declare gradebook?: unknown;
  declare gateManagement?: unknown;

  // Employees only
  declare fullName?: string;
  declare leaveRequests?: { pendingCount: number };
  declare studentAttendance?: boolean;

  // Students and guardians only
  declare attendances?: unknown;
  declare mySubjects?: unknown;
  declare studentDocuments?: unknown;
  /** The number of unpaid fees. */
  declare fees?: number;

  constructor(reply?: object) {
    super(reply);
    if (this.events) this.events = new DashboardEvents(this.events);
    if (this.timetables) this.timetables = new DashboardTimetables(this.timetables);
  }
}

const LASTING = [
  'events',
  'timetables',
  'transport',
  'news',
  'library',
  'leaveRequests',
  'attendances',
  'mySubjects',
] as const;

/** If a later reply for the same account lacks one of the `LASTING` parts, the previous value stays. */
export function keepLastingParts(newest: Dashboard, previous?: Dashboard): Dashboard {
  if (!previous) return newest;
  const lasting = LASTING.filter((part) => !newest[part]);
  Object.assign(newest, Object.fromEntries(lasting.map((part) => [part, previous[part]])));
  newest.studentAttendance ??= previous.studentAttendance;
  return newest;
}
