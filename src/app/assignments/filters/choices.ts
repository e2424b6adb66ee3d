import { Id } from '../../core/models/model';
import { AssignmentFilters } from '../records';

/** `id` is null for the entry "All". */
export interface BatchRecord {
  id: Id | null;
  full_name: string;
}

export interface Department {
  id: Id;
  name: string;
}

interface Option {
  id: number;
  title: string;
  isChecked: boolean;
  value: string;
}

/** The choices of the user in each section of the filter. The phone stores them in this form. */
export interface Choices {
  batch_subject: { selectedBatch: BatchRecord; selectedSubjects: Id[] };
  subject: { selectedSubjects: Id[] };
  submission_type: Option[];
  status: Option[];
  assignment: Id[] | null;
  date: { startDate?: string | null; endDate?: string | null };
  department_employee: { selectedDepartment?: Department; selectedEmployees: Id[] };
  /** `dateRange` is the number of days until today. With `CUSTOM_DATE`, the two dates are the range. */
  date_range: { startDate?: string | null; endDate?: string | null; dateRange?: number | null };
}
export type Section = keyof Choices;

export const SECTION_NAMES: Record<Section, string> = {
  batch_subject: 'filter.batch_subject_select',
  subject: 'filter.subject_select',
  submission_type: 'filter.submission_type_select',
  status: 'filter.status_select',
  assignment: 'filter.assignment_select',
  date: 'filter.date_select',
  department_employee: 'filter.employee_select',
  date_range: 'filter.date_range',
};

export const CUSTOM_DATE = -1;
export const ALL_BATCHES: BatchRecord = { id: null, full_name: 'All' };

const optionsOf = (titles: Record<string, string>): Option[] =>
  Object.entries(titles).map(([value, title], index) => ({
    id: index + 1,
    title,
    isChecked: false,
    value,
  }));

export const NOTHING_CHOSEN: Choices = {
  batch_subject: { selectedBatch: ALL_BATCHES, selectedSubjects: [] },
  subject: { selectedSubjects: [] },
  submission_type: optionsOf({
    all: 'All',
    online: 'Online',
    offline: 'Offline',
    no_submission: 'No Submission',
  }),
  status: optionsOf({
    all: 'All',
    accepted: 'Accepted',
    answered: 'Submitted',
    rejected: 'Rejected',
    unanswered: 'Pending',
  }),
  assignment: null,
  date: { startDate: null, endDate: null },
  department_employee: { selectedEmployees: [] },
  date_range: { startDate: null, endDate: null, dateRange: null },
};

export const withChecked = (options: Option[], value: string): Option[] =>
  options.map((option) => ({ ...option, isChecked: option.value === value }));

export const checkedIn = (options: Option[] = []): string[] =>
  options.filter(({ isChecked }) => isChecked).map(({ value }) => value);

export const subjectsIn = ({ batch_subject, subject }: Partial<Choices>): Id[] =>
  (batch_subject ?? subject)?.selectedSubjects ?? [];

/** Removes chosen ids that are no longer in the list. Returns the same array if all are still there. */
export function availableIds(list: readonly { id: Id }[], chosen: Id[]): Id[] {
  const available = chosen.filter((id) => list.some((entry) => entry.id === id));
  return available.length === chosen.length ? chosen : available;
}

/** Reads the stored choice for a section. If the text is missing or invalid, nothing is chosen. */
export function restoredChoice(section: Section, text: string | null): unknown {
  const defaultChoice = NOTHING_CHOSEN[section];
  try {
    const stored = JSON.parse(text ?? 'null') as unknown;
    return hasFieldsOf(stored, defaultChoice) ? stored : defaultChoice;
  } catch {
    return defaultChoice;
  }
}

/** True if the value has all fields of the pattern, also in nested objects. It can have more. */
function hasFieldsOf(value: unknown, pattern: unknown): boolean {
  if (typeof pattern !== 'object' || !pattern) return true;
  if (typeof value !== 'object' || !value) return false;
  if (Array.isArray(pattern)) return Array.isArray(value);
  return Object.entries(pattern).every(([name, part]) =>
    hasFieldsOf((value as Record<string, unknown>)[name], part),
  );
}

/** "assignment" appears when a subject is chosen, "status" when a submission type with answers is chosen. */
export function isVisible(section: Section, choices: Partial<Choices>): boolean {
  if (section === 'assignment') return subjectsIn(choices).length > 0;
  return (
    section !== 'status' ||
    checkedIn(choices.submission_type).some((value) => value !== 'no_submission')
  );
}

/** A status or an assignment alone is not enough. A range needs both dates. */
export function canApply(choices: Partial<Choices>): boolean {
  const { submission_type, date, department_employee, date_range: range } = choices;
  return (
    subjectsIn(choices).length > 0 ||
    checkedIn(submission_type).length > 0 ||
    !!department_employee?.selectedEmployees.length ||
    !!(date?.startDate && date.endDate) ||
    (range?.dateRange === CUSTOM_DATE ? !!(range.startDate && range.endDate) : !!range?.dateRange)
  );
}

/** Converts the choices for the server. `choices` only has the sections that the page offers. */
export function filtersOf(choices: Partial<Choices>): AssignmentFilters {
  const { batch_subject, submission_type, date, assignment, department_employee } = choices;
  const { dateRange, startDate, endDate } = choices.date_range ?? {};
  return {
    batch_id: batch_subject?.selectedBatch.id ?? null,
    subject_id: subjectsIn(choices),
    submission_type: submission_type ? checkedIn(submission_type) : null,
    status: isVisible('status', choices) ? checkedIn(choices.status) : [],
    date: date ?? null,
    assignment: (isVisible('assignment', choices) && assignment) || null,
    employee_id: department_employee?.selectedEmployees ?? null,
    ...(choices.date_range &&
      (dateRange === CUSTOM_DATE
        ? { start_date: startDate, end_date: endDate }
        : { date_range: dateRange })),
  };
}
