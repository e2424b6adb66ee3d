import { Reply } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { Candidate } from '../models';
import { CellLine, ReportRow } from '../report-table';

export const TABS = ['enquiries', 'applicants', 'admissions'] as const;
export type Tab = (typeof TABS)[number];

/** What is chosen in the lists of a tab, by the name under which the server is asked for it. */
export type AdmissionsFilter = Record<string, Id>;

/** A list to choose from. */
export interface FilterList {
  key: string;
  label: string;
  path: string;
  /** Its entries differ by academic year; some have none without a year. */
  ofYear?: 'any' | 'chosen';
}

export const YEAR_KEY = 'academic_year_id';
const year: FilterList = {
  key: YEAR_KEY,
  label: 'filter.academic_year',
  path: 'academic_years',
};

export const LISTS: Record<Tab, FilterList[]> = {
  enquiries: [
    year,
    {
      key: 'applicant_enquiry_stage_id',
      label: 'filter.enquiry_stage',
      path: 'applicant_enquiry_stages',
    },
    { key: 'active_course_id', label: 'filter.courses', path: 'active_courses', ofYear: 'chosen' },
  ],
  applicants: [
    year,
    {
      key: 'application_status_id',
      label: 'filter.application_status',
      path: 'application_status',
      ofYear: 'any',
    },
    {
      key: 'registration_course_id',
      label: 'filter.reg_courses',
      path: 'registration_courses',
      ofYear: 'any',
    },
  ],
  admissions: [{ key: 'course_id', label: 'filter.reg_courses', path: 'courses' }],
};

interface Entry {
  id: Id;
  name?: string;
  course_name?: string;
  course?: { course_name?: string } | null;
}

/** Each list comes under a name of its own, and so do the names in it: that of a course is its course's. */
export function entriesOf(reply: Reply): { id: Id; name?: string }[] {
  const { data, academic_years, courses } = reply as Record<string, Entry[] | null | undefined>;
  return (data ?? academic_years ?? courses ?? []).map(({ id, name, course_name, course }) => ({
    id,
    name: course?.course_name ?? course_name ?? name,
  }));
}

/** The looks of the names that a stage or a status may have. */
const LOOKS: Record<string, string | undefined> = {
  Processed: 'status-processed',
  Qualified: 'status-qualify',
  pending: 'status-processed',
  alloted: 'status-qualify',
};

/** How far somebody has come; schools have names of their own for it. */
export const statusLine = (name: string | undefined, fresh: string): CellLine =>
  name
    ? { data: name, classKey: LOOKS[name] ?? 'status-reject' }
    : { data: fresh, classKey: 'status-new' };

const NAME = 'analytics_and_reports.reports.name';
const COURSE = 'analytics_and_reports.reports.course';
const CANDIDATES = ['analytics_and_reports.reports.s_no', NAME, COURSE];
/** The keys of the columns. */
export const COLUMNS: Record<Tab, string[]> = {
  enquiries: CANDIDATES,
  applicants: CANDIDATES,
  admissions: [NAME, COURSE, 'analytics_and_reports.reports.batch'],
};

/** `fresh` is the word for whom nobody has looked at yet. */
export function rowOf(tab: Tab, one: Candidate, index: number, fresh: string): ReportRow {
  if (tab === 'admissions')
    return {
      dataSet: [
        [
          { data: one.admission_no, classKey: 'admNo' },
          { data: one.full_name, classKey: 'name' },
        ],
        [{ data: one.course_name, classKey: 'course' }],
        [{ data: one.batch_name, classKey: 'batch' }],
      ],
    };
  const status = tab === 'enquiries' ? one.applicant_enquiry_stage : one.application_status;
  return {
    dataSet: [
      [{ data: index + 1, classKey: 'sNo' }],
      [{ data: one.full_name, classKey: 'name' }],
      [
        { data: one.registration_course?.course?.course_name, classKey: 'course' },
        statusLine(status?.name, fresh),
      ],
    ],
  };
}
