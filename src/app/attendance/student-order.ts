import { Id } from '../core/models/model';

/** As the server names them; in any other order, students stay as they came. */
export type StudentOrder = 'StudentName' | 'RollNo' | 'AdmissionNo';

export interface Listed {
  name?: string | null;
  rollNumber?: Id | null;
  admissionNumber?: Id | null;
}

const textOf = (value?: Id | null) => String(value ?? '');

/** 2 before 10, and "a1" beside "A1". */
const { compare: compareNumbers } = new Intl.Collator(undefined, {
  numeric: true,
  sensitivity: 'base',
});

const compareAdmissions = (one: Listed, other: Listed) =>
  textOf(one.admissionNumber).localeCompare(textOf(other.admissionNumber));

const ORDERS: Record<StudentOrder, (one: Listed, other: Listed) => number> = {
  StudentName: (one, other) => {
    const [a, b] = [one, other].map(({ name }) => textOf(name).toLowerCase());
    return Number(a > b) - Number(a < b);
  },
  // Who has no roll number comes first.
  RollNo: (one, other) => {
    const [a, b] = [one, other].map(({ rollNumber }) => textOf(rollNumber));
    if (a && b) return compareNumbers(a, b);
    return a || b ? Number(!!a) - Number(!!b) : compareAdmissions(one, other);
  },
  AdmissionNo: (one, other) => {
    // An empty text is no number, whatever `Number` says.
    const [a, b] = [one, other].map(({ admissionNumber }) =>
      Math.trunc(Number(textOf(admissionNumber) || NaN)),
    );
    return a - b || compareAdmissions(one, other);
  },
};

/**
 * Students in the order that was chosen. `listed` tells their names and numbers:
 * `inOrder(students, 'RollNo', ({ studentName, rollNumber }) => ({ name: studentName, rollNumber }))`
 */
export function inOrder<Student>(
  students: Student[],
  order: string | null | undefined,
  listed: (student: Student) => Listed,
): Student[] {
  if (!isOrder(order)) return students;
  return [...students].sort((one, other) => ORDERS[order](listed(one), listed(other)));
}

const isOrder = (order: string | null | undefined): order is StudentOrder =>
  (order ?? '') in ORDERS;
