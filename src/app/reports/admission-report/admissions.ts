import { Reply } from '../../core/http/reply';
import { Id } from '../../core/models/model';
import { Candidate } from '../models';
import { CellLine, ReportRow } from '../report-table';

export const TABS = ['enquiries', 'applicants', 'admissions'] as const;
export type Tab = (typeof TABS)[number];

/** The chosen ids in the lists of a tab, by the name of the parameter in the request. */
export type AdmissionsFilter = Record<string, Id>;

/** A list in the filter. */
export interface FilterList {
  key: string;
  label: string;
  path: string;
  /** The entries depend on the school year. "chosen" hides the list until the user chooses a year. */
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

/** Reads the options of a list. Each list has its own field names. */
export function entriesOf(reply: Reply): { id: Id; name?: string }[] {
  const { data, academic_years, courses } = reply as Record<string, Entry[] | null | undefined>;
  return (data ?? academic_years ?? courses ?? []).map(({ id, name, course_name, course }) => ({
    id,
    name: course?.course_name ?? course_name ?? name,
  }));
}

/** The CSS classes for the names of stages and statuses. */
const STATUS_CLASSES: Record<string, string | undefined> = {
  Processed: 'status-processed',
  Qualified: 'status-qualify',
  pending: 'status-processed',
  alloted: 'status-qualify',
};

/** The stage of an enquiry or the status of an application. Schools can add their own. */
export const statusLine = (name: string | undefined, newStatus: string): CellLine =>
  name
    ? { data: name, classKey: STATUS_CLASSES[name] ?? 'status-reject' }
    : { data: newStatus, classKey: 'status-new' };

const NAME = 'analytics_and_reports.reports.name';
const COURSE = 'analytics_and_reports.reports.course';
const CANDIDATES = ['analytics_and_reports.reports.s_no', NAME, COURSE];
/** The text keys of the column headings. */
export const COLUMNS: Record<Tab, string[]> = {
  enquiries: CANDIDATES,
  applicants: CANDIDATES,
  admissions: [NAME, COURSE, 'analytics_and_reports.reports.batch'],
};

/** `newStatus` is the word for candidates without a stage or a status. */
export function rowOf(tab: Tab, candidate: Candidate, index: number, newStatus: string): ReportRow {
  if (tab === 'admissions')
    return {
      dataSet: [
        [
          { data: candidate.admission_no, classKey: 'admNo' },
          { data: candidate.full_name, classKey: 'name' },
        ],
        [{ data: candidate.course_name, classKey: 'course' }],
        [{ data: candidate.batch_name, classKey: 'batch' }],
      ],
    };
  const status =
    tab === 'enquiries' ? candidate.applicant_enquiry_stage : candidate.application_status;
  return {
    dataSet: [
      [{ data: index + 1, classKey: 'sNo' }],
      [{ data: candidate.full_name, classKey: 'name' }],
      [
        { data: candidate.registration_course?.course?.course_name, classKey: 'course' },
        statusLine(status?.name, newStatus),
      ],
    ],
  };
}
