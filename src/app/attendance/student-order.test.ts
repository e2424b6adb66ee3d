import { inOrder, Listed } from './student-order';

const withName = (name: string): Listed => ({ name });
const withRollNumber = (rollNumber: string | null, admissionNumber = ''): Listed => ({
  rollNumber,
  admissionNumber,
});
const withAdmissionNumber = (admissionNumber: string): Listed => ({ admissionNumber });

it.each([
  ['StudentName', ['apple', 'Banana', 'cherry'].map(withName)],
  [
    'RollNo',
    [
      withRollNumber(null, '7'),
      withRollNumber('', '8'),
      withRollNumber('2'),
      withRollNumber('10'),
      withRollNumber('A1'),
    ],
  ],
  ['AdmissionNo', ['007', '7', '20', '100', 'A5'].map(withAdmissionNumber)],
])('sorts by %s', (order, students) => {
  for (const unsorted of [students.toReversed(), [...students.slice(2), ...students.slice(0, 2)]])
    expect(inOrder(unsorted, order, (student) => student)).toEqual(students);
});

it('keeps the order of the server if the user has chosen none', () => {
  const students = ['b', 'a'].map(withName);
  for (const order of [undefined, null, '', 'defaultvalue'])
    expect(inOrder(students, order, (student) => student)).toEqual(students);
});
