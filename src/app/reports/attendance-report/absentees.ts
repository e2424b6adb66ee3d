/*
 * Builds the column keys and the rows for a table of absent students or employees. `columnsOf` and
 * `rowOf` must get the same `people` and `isWhole`, because cells match columns only by position.
 * The optional column is last for students, but second for employees.
 */
import { Absentee } from '../models';
import { People } from '../people';
import { ReportRow } from '../report-table';

/** The keys of the columns; who sees one group alone needs no column for it. */
export const columnsOf = (people: People, isWhole: boolean): string[] =>
  people === 'students'
    ? [
        'analytics_and_reports.student_report.absentees',
        'analytics_and_reports.student_report.session',
        ...(isWhole ? ['analytics_and_reports.student_report.batch'] : []),
      ]
    : [
        'analytics_and_reports.employee_report.absentees',
        ...(isWhole ? ['analytics_and_reports.employee_report.department'] : []),
        'analytics_and_reports.employee_report.leave_type',
      ];

/** `word` translates "half_day" and the like, and leaves what it doesn't know as it is. */
export function rowOf(
  people: People,
  one: Absentee,
  isWhole: boolean,
  word: (value?: string) => string,
): ReportRow {
  if (people === 'students')
    return {
      dataSet: [
        [
          { data: one.admission_no, classKey: 'admNo' },
          { data: one.student_name, classKey: 'name' },
        ],
        [{ data: word(one.session), classKey: 'session' }],
        ...(isWhole ? [[{ data: one.batch_name, classKey: 'batch' }]] : []),
      ],
    };
  // "half_day" gives "att-half". A missing or different type finds no entry, so its line has no
  // class.
  const look = { half_day: 'att-half', full_day: 'att-full' }[one.attendance_type ?? ''];
  // The last cell has two lines, the leave type and the length of the absence, under the single
  // heading for the leave type.
  return {
    dataSet: [
      [{ data: one.employee_name, classKey: 'name' }],
      ...(isWhole ? [[{ data: one.department_name, classKey: 'department' }]] : []),
      [
        { data: one.leave_type, classKey: 'leave' },
        { data: word(one.attendance_type), classKey: look },
      ],
    ],
  };
}
