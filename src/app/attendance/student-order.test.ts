import { inOrder, Listed } from './student-order';

const named = (name: string): Listed => ({ name });
const rolled = (rollNumber: string | null, admissionNumber = ''): Listed => ({
  rollNumber,
  admissionNumber,
});
const admitted = (admissionNumber: string): Listed => ({ admissionNumber });

it.each([
  ['StudentName', ['apple', 'Banana', 'cherry'].map(named)],
  ['RollNo', [rolled(null, '7'), rolled('', '8'), rolled('2'), rolled('10'), rolled('A1')]],
  ['AdmissionNo', ['007', '7', '20', '100', 'A5'].map(admitted)],
])('sorts by %s', (order, students) => {
  for (const mixed of [students.toReversed(), [...students.slice(2), ...students.slice(0, 2)]])
    expect(inOrder(mixed, order, (student) => student)).toEqual(students);
});

it('leaves students as they came where no order was chosen', () => {
  const students = ['b', 'a'].map(named);
  for (const order of [undefined, null, '', 'defaultvalue'])
    expect(inOrder(students, order, (student) => student)).toEqual(students);
});
