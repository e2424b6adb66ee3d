/** The people and classes of a school. Names follow what the server sends (snake_case). */
export interface Batch {
  id: number;
  course_name: string;
  name: string;
}

export interface Student {
  id: number;
  full_name: string;
  profile_photo: string;
  admission_no: string;
  batch: Batch;
}

export interface Employee {
  id: number;
  full_name: string;
  profile_photo: string;
  job_title: string;
  department: string;
  position: string;
}

const GIRLS = [
  'Amara',
  'Beatrice',
  'Chloe',
  'Divya',
  'Elena',
  'Farah',
  'Grace',
  'Hana',
  'Ines',
  'Julia',
];
const BOYS = [
  'Adam',
  'Bilal',
  'Caleb',
  'Daniel',
  'Emeka',
  'Felix',
  'George',
  'Hugo',
  'Ivan',
  'Jonas',
];
const FAMILIES = [
  'Okafor',
  'Lindqvist',
  'Moreau',
  'Haddad',
  'Silva',
  'Novak',
  'Tanaka',
  'Walsh',
  'Iyer',
  'Brandt',
  'Costa',
];

export const batches: Batch[] = [
  { id: 11, course_name: 'Grade 5', name: 'A' },
  { id: 12, course_name: 'Grade 5', name: 'B' },
  { id: 21, course_name: 'Grade 8', name: 'A' },
  { id: 31, course_name: 'Grade 10', name: 'A' },
];

export const students: Student[] = Array.from({ length: 40 }, (_, index) => {
  const firstNames = index % 2 ? BOYS : GIRLS;
  return {
    id: 1001 + index,
    full_name: `${firstNames[(index * 3) % 10]} ${FAMILIES[(index * 7) % 11]}`,
    profile_photo: '',
    admission_no: `R${2400 + index}`,
    batch: batches[index % batches.length],
  };
});

export const employees: Employee[] = [
  ['Miriam Castell', 'Principal', 'Administration', 'Head of school'],
  ['Tomas Berg', 'Mathematics teacher', 'Science', 'Senior teacher'],
  ['Joseph Mensah', 'Gate keeper', 'Facilities', 'Security'],
  ['Leila Farouk', 'English teacher', 'Languages', 'Teacher'],
  ['Peter Nowak', 'Sports teacher', 'Sports', 'Teacher'],
].map(([full_name, job_title, department, position], index) => ({
  id: 201 + index,
  full_name: full_name,
  profile_photo: '',
  job_title: job_title,
  department: department,
  position: position,
}));
