/*
 * Lets employees look up students, colleagues, departments and the guardians of a student. The two
 * searches keep people who meet all the filters at once, and a filter that isn't sent excludes
 * nobody. The department list supplies the ids for the employee filter, and a student's `id` from
 * the first search is what the guardian lookup expects. Everything is read from the request's own
 * school.
 */
import { listFor, only, type Feature } from '../feature.ts';
import type { Person } from '../records/people.ts';

/**
 * A missing part becomes an empty text, which every text contains. Case and outer spaces don't
 * matter: " ANN " finds "Joanna".
 */
const contains = (text: string, part = '') =>
  text.toLowerCase().includes(part.trim().toLowerCase());

/** Finds people by name, number and group, for the forms at the gate. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');
  const personRecord = ({ id, user_id, full_name }: Person) => ({ id, user_id, full_name });

  members.get('/api/students', staff, (c) => {
    const { student_name, admission_no, batch_id } = c.req.query();
    // Unlike name and number, the batch must match as a whole: "1" doesn't find batch 12.
    const found = c.var.school.students.filter(
      (student) =>
        contains(student.full_name, student_name) &&
        // Real servers also find parts of a number: "12" finds "120".
        contains(student.admission_no, admission_no) &&
        (!batch_id || String(student.batch.id) === batch_id),
    );
    const student = found.map((student) => ({
      ...personRecord(student),
      admission_no: student.admission_no,
      batch_id: student.batch.id,
      batch_name: student.batch.full_name,
    }));
    return c.json({ success: 1, student: listFor(c.var.school, student) });
  });

  members.get('/api/employees', staff, (c) => {
    const { employee_name, employee_no, department_id } = c.req.query();
    // The department is compared as a whole id too.
    const found = c.var.school.employees.filter(
      (employee) =>
        contains(employee.full_name, employee_name) &&
        contains(employee.employee_number, employee_no) &&
        (!department_id || String(employee.department.id) === department_id),
    );
    const employees = found.map((employee) => ({
      ...personRecord(employee),
      employee_number: employee.employee_number,
      employee_department_id: employee.department.id,
      employee_department_name: employee.department.name,
    }));
    return c.json({ success: 1, employees: listFor(c.var.school, employees) });
  });

  members.get('/api/departments', staff, (c) =>
    c.json({ success: 1, departments: c.var.school.departments }),
  );

  members.get('/api/guardians', staff, (c) => {
    const student = c.var.school.students.find(
      ({ id }) => String(id) === c.req.query('student_id'),
    );
    // An unknown or missing student id gives an empty list, not an error.
    const guardians = (student?.guardians ?? []).map(({ id, full_name }) => ({
      id,
      guardian_name: full_name,
    }));
    return c.json({ guardians: listFor(c.var.school, guardians) });
  });
};
