/*
 * Supplies the people for writing messages: quick contacts, a search by name, and the members of
 * departments and batches. What a user is offered follows from the rights of the account, while
 * the group lists are for employees only. `contact` gives a person the same shape in the contacts,
 * the search results and the group members. Several group paths differ only in their names, so
 * loops register them from small tables.
 */
import { listFor, only, type Feature } from '../feature.ts';
import type { Person, Student } from '../records/people.ts';
import { everybodyAt, membersOf, rightsOf, roleOf } from '../records/recipients.ts';
import type { Account, School } from '../records/schools.ts';

/** A person in a list of contacts. */
function contact(school: School, person: Person) {
  const role = roleOf(school, person);
  // Compares objects, not ids: the person must come from the school's own lists. A copy would
  // match neither list and be described as a parent.
  const employee = school.employees.find((employee) => employee === person);
  const student = school.students.find((student) => student === person);
  // Needed only for the tag line of somebody who is neither employee nor student, such as "Parent
  // of Ann, Tom".
  const children = school.students.filter(({ guardians }) => guardians.includes(person));
  return {
    id: person.id,
    recipient_id: person.user_id,
    full_name: person.full_name,
    role,
    profile_photo: person.profile_photo,
    tag_line:
      employee?.job_title ??
      student?.batch.full_name ??
      `${school.locale === 'ar' ? 'ولي أمر' : 'Parent of'} ${children.map(({ full_name }) => full_name).join(', ')}`,
    employee_number: employee?.employee_number,
    admission_no: student?.admission_no,
    batch_course_name: student?.batch.course.course_name,
    batch_name: student?.batch.name,
  };
}

/**
 * Picks the suggested contacts: none for two particular user names, a guardian and up to four
 * students for other employees, and the teachers of their students for families.
 */
function contactsOf(school: School, { username, role, students }: Account): Person[] {
  const teachers = (student: Student) =>
    student.batch.subjects.flatMap((subject) => subject.teachers);
  if (username === 'colleague' || username === 'gate') return [];
  // Needs a school with at least one student, since the first one is read without a check.
  if (role === 'employee') return [school.students[0].guardians[0], ...school.students.slice(0, 4)];
  // The Set drops repeats, as one teacher can have several subjects or teach several children of a
  // family.
  return [...new Set(students.flatMap(teachers))];
}

/** The people that a user can write to. */
export const feature: Feature = ({ members }) => {
  const staff = only(({ role }) => role === 'employee');

  members.get('/api/messages/quick_contacts', (c) => {
    const { school, account } = c.var;
    const rights = rightsOf(account);
    // Here and in search results, the role is beside the profile, not in it.
    const entry = (person: Person) => ({
      role: roleOf(school, person),
      profile: { ...contact(school, person), role: undefined },
    });
    // `entry` sets `role` to undefined after the spread. The other way round, the spread would
    // bring the role back into the profile.
    const contacts = contactsOf(school, account).map(entry);
    // An account without students has an undefined batch here, which no student matches, so the
    // list is empty.
    const classmates = school.students.filter(
      ({ batch, user_id }) => batch === account.students[0]?.batch && user_id !== account.user_id,
    );
    // Students get an object with three lists, in which the first two teachers also appear as
    // frequent contacts. Everybody else gets a plain array. `!!` turns a missing right into false,
    // so the keys stay in the reply.
    return c.json({
      message_permissions: {
        show_frequent: !!rights.frequent,
        can_message_employees: !!rights.employees,
        can_message_students: !!rights.students,
        can_message_parents: !!rights.parents,
      },
      // If the user can't ask an administrator for help, this list is missing or empty.
      admin: rights.help
        ? [entry(school.employees[0])]
        : account.username === 'colleague'
          ? []
          : undefined,
      recipients:
        account.role === 'student'
          ? { frequent: contacts.slice(0, 2), students: classmates.map(entry), teachers: contacts }
          : contacts,
    });
  });

  members.get('/api/messages/recipients', (c) => {
    const { school, account } = c.var;
    const query = (c.req.query('query') ?? '').trim().toLowerCase();
    const { employees, students, parents } = rightsOf(account);
    // Administrators fall under the right to write to employees. A role that isn't in this table
    // gives undefined and is left out.
    const allowed: Record<string, boolean | undefined> = {
      admin: employees,
      employee: employees,
      student: students,
      guardian: parents,
    };
    // The limit comes after the filters, so it counts 40 matches and not 40 people. An empty query
    // is falsy and finds nobody.
    const results = everybodyAt(school)
      .filter((person) => person.user_id !== account.user_id && allowed[roleOf(school, person)])
      .filter(({ full_name }) => query && full_name.toLowerCase().includes(query))
      .slice(0, 40)
      .map((person) => ({
        role: roleOf(school, person),
        profile: { ...contact(school, person), role: undefined },
      }));
    return c.json({ results: listFor(school, results) });
  });

  members.get('/api/messages/can_message_both', (c) => {
    const id = Number(c.req.query('recipient_id'));
    const index = c.var.school.students.findIndex(({ user_id }) => user_id === id);
    // The outcome depends on the place in the student list, in turns of five: index 3 disables the
    // parent, index 4 gives a false status. An id that is no student's has index -1, and -1 % 5 is
    // -1, so nothing is disabled.
    return c.json({
      result: { status: index % 5 !== 4, disable_parent: index % 5 === 3, disable_student: false },
    });
  });

  members.get('/api/messages/available_departments', staff, (c) => {
    const { school } = c.var;
    const departments = school.departments.map(({ id, name }) => ({
      id,
      name,
      total_employees: membersOf(school, 'departments', id, 'employee').length,
    }));
    return c.json({ success: true, departments: listFor(school, departments) });
  });

  // `count` is the name of the reply's key for the number of members. `as const` keeps the texts
  // as literal types instead of plain strings.
  for (const [path, kind, count] of [
    ['available_batches', 'student', 'total_students'],
    ['available_parent_batches', 'parent', 'total_parents'],
  ] as const)
    members.get(`/api/messages/${path}`, staff, (c) => {
      const { school } = c.var;
      const batches = school.batches.map(({ id, full_name }) => ({
        id,
        full_name,
        // In this reply, the number is a text.
        [count]: String(membersOf(school, 'batches', id, kind).length),
      }));
      return c.json({ success: true, batches: listFor(school, batches) });
    });

  for (const [path, groups, kind, name] of [
    ['department_employees', 'departments', 'employee', 'employees'],
    ['batch_students', 'batches', 'student', 'students'],
    ['batch_parents', 'batches', 'parent', 'parents'],
  ] as const)
    members.get(`/api/messages/${path}`, staff, (c) => {
      const { school } = c.var;
      const { department_id, batch_id } = c.req.query();
      // A department id wins if both are sent. With neither, the number is NaN.
      const people = membersOf(school, groups, Number(department_id ?? batch_id), kind);
      return c.json({
        success: true,
        [name]: listFor(
          school,
          people.map((person) => contact(school, person)),
        ),
      });
    });
};
