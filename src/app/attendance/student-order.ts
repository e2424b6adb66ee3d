import { Id } from '../core/models/model';

/** The server's names for the orders. With any other name, students keep the order of the server. */
export type StudentOrder = 'StudentName' | 'RollNo' | 'AdmissionNo';

export interface Listed {
  name?: string | null;
  rollNumber?: Id | null;
  admissionNumber?: Id | null;
}

const textOf = (value?: Id | null) => String(value ?? '');

/** Sorts 2 before 10, and treats "a1" like "A1". */
const { compare: compareNumbers } = new Intl.Collator(undefined, {
  numeric: true,
  sensitivity: 'base',
});

const compareAdmissions = (first: Listed, second: Listed) =>
  textOf(first.admissionNumber).localeCompare(textOf(second.admissionNumber));

const ORDERS: Record<StudentOrder, (first: Listed, second: Listed) => number> = {
  StudentName: (first, second) => {
    const [a, b] = [first, second].map(({ name }) => textOf(name).toLowerCase());
    return Number(a > b) - Number(a < b);
  },
  // Students without a roll number come first.
  RollNo: (first, second) => {
    const [a, b] = [first, second].map(({ rollNumber }) => textOf(rollNumber));
    if (a && b) return compareNumbers(a, b);
    return a || b ? Number(!!a) - Number(!!b) : compareAdmissions(first, second);
  },
  AdmissionNo: (first, second) => {
    // `Number('')` is 0, but an empty text is not a number.
    const [a, b] = [first, second].map(({ admissionNumber }) =>
      Math.trunc(Number(textOf(admissionNumber) || NaN)),
    );
    return a - b || compareAdmissions(first, second);
  },
};

/**
 * Sorts students in the chosen order. `listed` returns the name and the numbers of a student:
 * `inOrder(students, 'RollNo', ({ studentName, rollNumber }) => ({ name: studentName, rollNumber }))`
 */
export function inOrder<Student>(
  students: Student[],
  order: string | null | undefined,
  listed: (student: Student) => Listed,
): Student[] {
  if (!isOrder(order)) return students;
  return [...students].sort((first, second) => ORDERS[order](listed(first), listed(second)));
}

const isOrder = (order: string | null | undefined): order is StudentOrder =>
  (order ?? '') in ORDERS;
