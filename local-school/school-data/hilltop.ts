import type { SchoolData } from '../records/people.ts';

/** A small school with short lists and one class in each grade. */
export const hilltop: SchoolData = {
  id: 102,
  client_id: 'hilltop',
  title: 'Hilltop Academy of Arts, Languages and Natural Sciences',
  domain: 'hilltop.example',
  locale: 'en',
  rtl: false,
  address: '1 Windmill Lane<br>Hilltop',
  phone: '+44 20 7946 0200',
  mobile: '+447700901',
  currency: '£',
  weekdays: [1, 2, 3, 4, 5],
  employees: `
    Helen Ashworth, f, Principal, School office, Head of school
    Marcus Doyle, m, Science teacher, Teachers, Teacher
    Victor Lund, m, Gate keeper, School office, Security
    Nina Kowalska, f, Language teacher, Teachers, Teacher
    Rosa Delgado, f, Art and sports teacher, Teachers, Teacher
    Agnes Thorne, f, Librarian, School office, Office
    Ibrahim Sesay, m, Accountant, School office, Office`,
  otherAccounts: {
    careful: 'Nina Kowalska',
    newcomer: 'Agnes Thorne',
    former: 'Ibrahim Sesay',
    'demo.teacher': 'Rosa Delgado',
  },
  subjects: `
    Science, SCI, Marcus Doyle
    Languages, LAN, Nina Kowalska
    Art, ART, Rosa Delgado
    Sports, SPO, Rosa Delgado`,
  classes: [
    {
      course_name: 'Grade 6',
      name: 'Owls',
      age: 11,
      tutor: 'Marcus Doyle',
      students: `
        Poppy Turner, f, Alice Turner, f
        Jakub Kowalski, m, Nina Kowalska, f
        Theo Marsh, m, Lewis Marsh, m
        Willow Bennett, f, Carol Bennett, f`,
    },
    {
      course_name: 'Grade 9',
      name: 'Foxes',
      age: 14,
      tutor: 'Nina Kowalska',
      students: `
        Aaron Bennett, m, Carol Bennett, f
        Jack Turner, m, Alice Turner, f
        Maya Sharma, f, Vikram Sharma, m`,
    },
  ],
};
