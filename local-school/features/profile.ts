/*
 * Builds profiles of employees and students, and a leave summary for the signed-in employee. Both
 * kinds of profile extend the same basic record with data of the person and fixed values that are
 * alike for everybody. The two employee paths take the person from the account, so they need no
 * id. The student path takes an id and looks it up in a list that depends on the role.
 */
import { schoolDays } from '../records/days.ts';
import { listFor, only, type Feature } from '../feature.ts';
import type { Employee, Person, Student } from '../records/people.ts';
import { balanceOf } from '../records/leave.ts';
import type { School } from '../records/schools.ts';

const CERTIFICATE = {
  photo_url: '/local/assets/files/Certificate.pdf',
  photo_file_name: 'Certificate.pdf',
};

/** The record has no `id`: the app knows it from the sign-in reply. */
const personRecord = ({ full_name, gender, profile_photo, mobile_phone }: Person) => ({
  full_name,
  profile_photo,
  gender: gender.toUpperCase(),
  mobile_phone,
  nationality_name: 'British',
});

/**
 * The first employee of the school is everybody's manager and has an empty text as their own. Only
 * the second detail carries the certificate's file fields.
 */
const employeeRecord = (employee: Employee, school: School) => ({
  ...personRecord(employee),
  email: employee.email,
  employee_number: employee.employee_number,
  job_title: employee.job_title,
  employee_department_name: employee.department.name,
  employee_category_name: 'Teaching staff',
  employee_position_name: employee.position,
  joining_date: '2014-08-18',
  qualification: 'Master of Education',
  reporting_manager: employee === school.employees[0] ? '' : school.employees[0].full_name,
  date_of_birth: '1982-04-11',
  marital_status: 'married',
  additional_details: [
    { name: 'First aid', info: 'Course of 2025' },
    { name: 'Teaching certificate', info: '', ...CERTIFICATE },
  ],
  home_address_line1: '7 Mill Lane',
  home_address_line2: 'Flat 3',
  home_city: 'Riverside',
  home_country_name: 'United Kingdom',
  home_pin_code: 'RV1 4TB',
  office_phone1: '+44 20 7946 0017',
});

/**
 * The guardian fields come from the first guardian. For a student without guardians they are
 * undefined and drop out of the reply.
 */
const studentRecord = (student: Student, school: School) => ({
  ...personRecord(student),
  admission_no: student.admission_no,
  student_roll_no: student.roll_no,
  date_of_birth: student.date_of_birth,
  batch_course_name: student.batch.course.course_name,
  batch_name: student.batch.name,
  admission_date: '2021-09-01',
  guardian_name: student.guardians[0]?.full_name,
  guardian_mobile_phone: student.guardians[0]?.mobile_phone,
  blood_group: 'O+',
  language: 'English',
  additional_details: listFor(school, []),
  address_line1: '48 Harbour Road, above the bakery',
  city: 'Riverside',
  pin_code: 'RV2 1AA',
});

/** Profiles of people. Employees can see all students, families only their own. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');

  // `staff` runs before the handler. The `!` relies on it, and on every account with the employee
  // role having an employee record.
  members.get('/api/employees/me.json', staff, (c) =>
    c.json({ success: true, employee: employeeRecord(c.var.account.employee!, c.var.school) }),
  );

  members.get('/api/employees/overview', staff, (c) => {
    const { employee, rights } = c.var.account;
    const { types } = balanceOf(c.var.school, employee!);
    // Adds up one column over all types of leave.
    const sum = (key: 'credit' | 'taken' | 'additional') =>
      types.reduce((total, type) => total + type[key], 0);
    // Additional leave lowers the attendance but not the days left. With credit 20, taken 6,
    // additional 2 and 160 school days, `away` is 8, the attendance is 100 - 800 / 160 = 95 and 14
    // days are left.
    const away = sum('taken') + sum('additional');
    return c.json({
      success: true,
      employee_leave: {
        full_name: employee!.full_name,
        leave_details: {
          leaves_taken: sum('taken'),
          // If the employee was never away, the server sends 0.
          attendance: away && Math.round(100 - (100 * away) / schoolDays(c.var.school).length),
          leaves_left: sum('credit') - sum('taken'),
          can_apply: !rights.includes('administrator'),
        },
      },
    });
  });

  // The pattern accepts only digits before ".json", so "me.json" can't match.
  members.get('/api/students/:file{[0-9]+\\.json}', (c) => {
    const { school, account } = c.var;
    // `parseInt` stops at the dot: "12.json" gives 12.
    const id = parseInt(c.req.param('file'));
    // The choice of the list is the permission check. A search in all students for every role
    // would open other families' profiles.
    const students = account.role === 'employee' ? school.students : account.students;
    const student = students.find((student) => student.id === id);
    // An unknown id and a forbidden one get the same reply.
    if (!student) return c.json({ error: 'not allowed' }, 403);
    return c.json({ success: true, student: studentRecord(student, school) });
  });
};
