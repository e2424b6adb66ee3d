import { AttendancePeriodEmployee } from '../../periods';
import { mayOpen, Viewer } from './rights';

const teacher = new AttendancePeriodEmployee({ id: 12 });

it.each<[string, Partial<Viewer>, ordinary: boolean, elective: boolean]>([
  ['the teacher', { employeeId: 12 }, true, true],
  ['a teacher whose id is a text', { employeeId: '12' }, false, false],
  ['a colleague', {}, false, false],
  ['the administrator', { employeeNumber: 'admin' }, true, false],
  ['a substitute for the administrator', { isAlternateAdmin: '1' }, true, true],
  ['an employee who is no substitute', { isAlternateAdmin: 2 }, false, false],
])('decides which lessons %s can open', (_, viewer, ordinary, elective) => {
  const rights = [false, true].map((isElective) =>
    mayOpen({ employeeId: 7, ...viewer }, teacher, isElective),
  );
  expect(rights).toEqual([ordinary, elective]);
});
