import { Absentee } from '../models';
import { People } from '../people';
import { ReportRow } from '../report-table';

/** The text keys of the column headings. A report on a single group needs no column for the group. */
export const columnsOf = (people: People, hasAllGroups: boolean): string[] =>
  people === 'students'
    ? [
        'analytics_and_reports.student_report.absentees',
        'analytics_and_reports.student_report.session',
        ...(hasAllGroups ? ['analytics_and_reports.student_report.batch'] : []),
      ]
    : [
        'analytics_and_reports.employee_report.absentees',
        ...(hasAllGroups ? ['analytics_and_reports.employee_report.department'] : []),
        'analytics_and_reports.employee_report.leave_type',
      ];

/** `translate` knows values such as "half_day", and returns others unchanged. */
export function rowOf(
  people: People,
  absentee: Absentee,
  hasAllGroups: boolean,
  translate: (value?: string) => string,
): ReportRow {
  if (people === 'students')
    return {
      dataSet: [
        [
          { data: absentee.admission_no, classKey: 'admNo' },
          { data: absentee.student_name, classKey: 'name' },
        ],
        [{ data: translate(absentee.session), classKey: 'session' }],
        ...(hasAllGroups ? [[{ data: absentee.batch_name, classKey: 'batch' }]] : []),
      ],
    };
  const look = { half_day: 'att-half', full_day: 'att-full' }[absentee.attendance_type ?? ''];
  return {
    dataSet: [
      [{ data: absentee.employee_name, classKey: 'name' }],
      ...(hasAllGroups ? [[{ data: absentee.department_name, classKey: 'department' }]] : []),
      [
        { data: absentee.leave_type, classKey: 'leave' },
        { data: translate(absentee.attendance_type), classKey: look },
      ],
    ],
  };
}
