import { schoolDays } from '../days.ts';
import { only, type Feature } from '../feature.ts';
import type { Employee, Student } from '../people.ts';
import { balanceOf } from '../records/leave.ts';
import type { School } from '../schools.ts';

const LETTER = {
  photo_url: '/local/assets/files/Certificate.pdf',
  photo_file_name: 'Certificate.pdf',
};

const employeeRecord = (
  { department, position, ...employee }: Employee,
  { employees }: School,
) => ({
  ...employee,
  employee_department_name: department.name,
  employee_category_name: 'Teaching staff',
  employee_position_name: position,
  joining_date: '2014-08-18',
  qualification: 'Master of Education',
  reporting_manager: employee.id === employees[0].id ? '' : employees[0].full_name,
  date_of_birth: '1982-04-11',
  nationality_name: 'British',
  marital_status: 'married',
  additional_details: [
    { name: 'First aid', info: 'Course of 2025' },
    { name: 'Teaching certificate', info: '', ...LETTER },
  ],
  home_address_line1: '7 Mill Lane',
  home_address_line2: 'Flat 3',
  home_city: 'Riverside',
  home_country_name: 'United Kingdom',
  home_pin_code: 'RV1 4TB',
  office_phone1: '+44 20 7946 0017',
});

const studentRecord = ({ batch, guardians, roll_no, ...student }: Student) => ({
  ...student,
  student_roll_no: roll_no,
  batch_course_name: batch.course.course_name,
  batch_name: batch.name,
  admission_date: '2021-09-01',
  guardian_name: guardians[0]?.full_name,
  gender: student.gender.toUpperCase(),
  blood_group: 'O+',
  nationality_name: 'British',
  language: 'English',
  additional_details: [],
  address_line1: '48 Harbour Road, above the bakery',
  city: 'Riverside',
  pin_code: 'RV2 1AA',
  guardian_mobile_phone: guardians[0]?.mobile_phone,
  email: '',
});

/** Who somebody is. Employees may look up every student, families only their own. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');

  members.get('/api/employees/me.json', staff, (c) =>
    c.json({ success: true, employee: employeeRecord(c.var.account.employee!, c.var.school) }),
  );

  members.get('/api/employees/overview', staff, (c) => {
    const { employee, rights } = c.var.account;
    const { types } = balanceOf(c.var.school, employee!);
    const sum = (key: 'credit' | 'taken' | 'additional') =>
      types.reduce((total, type) => total + type[key], 0);
    const away = sum('taken') + sum('additional');
    return c.json({
      success: true,
      employee_leave: {
        full_name: employee!.full_name,
        leave_details: {
          leaves_taken: sum('taken'),
          attendance: Math.round(100 - (100 * away) / schoolDays(c.var.school).length),
          leaves_left: sum('credit') - sum('taken'),
          can_apply: !rights.includes('administrator'),
        },
      },
    });
  });

  members.get('/api/students/:file{[0-9]+\\.json}', (c) => {
    const { school, account } = c.var;
    const id = parseInt(c.req.param('file'));
    const students = account.role === 'employee' ? school.students : account.students;
    const student = students.find((one) => one.id === id);
    if (!student) return c.json({ error: 'not allowed' }, 403);
    return c.json({ success: true, student: studentRecord(student) });
  });
};
