/*
 * Describes one school as plain data, with nothing that runs when it is imported. People and
 * subjects are written as text, one record on each line with commas between the fields, and each
 * class carries the text of its own students. Names are the links between these lists: the third
 * field of a subject repeats the full name of an employee, and brothers and sisters in different
 * classes show the same guardian name. A change of spelling must therefore be made on each line
 * that has the name, or the link is lost.
 */
import type { Roll } from '../people.ts';

/**
 * An employee line holds name, gender letter, job, department and a fifth value such as Security.
 * A student line holds the student's name and gender, then the guardian's name and gender. No
 * field is quoted, so a value must not contain a comma: "Biology and chemistry" is one subject
 * with the code BIO. Each text starts with a line break and keeps its indentation, so whatever
 * reads it has to trim the lines and skip the blank one. The class name A occurs in Grade 5 and
 * Grade 8, so only course_name and name together identify a class.
 */
export const riverside: Roll = {
  id: 101,
  client_id: 'riverside',
  title: 'Riverside School',
  domain: 'riverside.example',
  locale: 'en',
  rtl: false,
  address: '12 River Road<br>Riverside RV1 4TB',
  phone: '+44 20 7946 0000',
  mobile: '+447700900',
  currency: '£',
  weekdays: [1, 2, 3, 4, 5],
  employees: `
    Miriam Castell, f, Principal, Administration, Head of school
    Tomas Berg, m, Mathematics teacher, Science, Senior teacher
    Joseph Mensah, m, Gate keeper, Facilities, Security
    Leila Farouk, f, English teacher, Languages, Teacher
    Peter Nowak, m, Sports teacher, Arts and sports, Teacher
    Ingrid Solberg, f, Physics teacher, Science, Teacher
    Ravi Subramaniam, m, Biology and chemistry teacher, Science, Head of department
    Adaeze Nwosu, f, History teacher, Languages, Teacher
    Camille Laurent, f, French teacher, Languages, Head of department
    Oliver Grant, m, Art and music teacher, Arts and sports, Teacher
    Marta Ferreira, f, Librarian, Administration, Office
    Stephen Park, m, Accountant, Administration, Office
    Halima Yusuf, f, School nurse, Facilities, Health
    Dominic Achterberg-Villanueva, m, Bus driver and caretaker of the east building, Facilities, Transport`,
  subjects: `
    Mathematics, MAT, Tomas Berg
    English, ENG, Leila Farouk
    Physics, PHY, Ingrid Solberg
    Biology and chemistry, BIO, Ravi Subramaniam
    History and civics, HIS, Adaeze Nwosu
    French, FRE, Camille Laurent
    Sports, SPO, Peter Nowak
    Art and music, ART, Oliver Grant`,
  classes: [
    {
      course_name: 'Grade 5',
      name: 'A',
      age: 10,
      students: `
        Amara Okafor, f, Ruth Okafor, f
        Bilal Haddad, m, Karim Haddad, m
        Chloe Moreau, f, Sylvie Moreau, f
        Daniel Walsh, m, Fiona Walsh, f
        Elena Novak, f, Jan Novak, m
        Felix Brandt, m, Katrin Brandt, f
        Grace Whitfield, f, Samuel Whitfield, m
        Hugo Lindqvist, m, Astrid Lindqvist, f
        Ines Costa, f, Paulo Costa, m
        Kenji Tanaka, m, Yuki Tanaka, f
        Yusuf Farouk, m, Leila Farouk, f`,
    },
    {
      course_name: 'Grade 5',
      name: 'B',
      age: 10,
      students: `
        Adam Silva, m, Renata Silva, f
        Beatrice Lindqvist, f, Astrid Lindqvist, f
        Caleb Mwangi, m, Esther Mwangi, f
        Divya Iyer, f, Anand Iyer, m
        Freya Hartmann, f, Uwe Hartmann, m
        George Papadakis, m, Eleni Papadakis, f
        Hana Kimura, f, Takumi Kimura, m
        Ivan Petrov, m, Olga Petrov, f
        Julia Ferreira, f, Marta Ferreira, f
        Maximiliana Konstantinopoulou-Fitzgerald, f, Theodora Konstantinopoulou-Fitzgerald, f
        Noah Adeyemi, m, Folake Adeyemi, f`,
    },
    {
      course_name: 'Grade 8',
      name: 'A',
      age: 13,
      students: `
        Anna Brandt, f, Katrin Brandt, f
        Benjamin Osei, m, Akosua Osei, f
        Clara Jensen, f, Mikkel Jensen, m
        Diego Ramirez, m, Lucia Ramirez, f
        Farah Haddad, f, Karim Haddad, m
        Gabriel Moreau, m, Sylvie Moreau, f
        Isla Campbell, f, Ewan Campbell, m
        Jonas Walsh, m, Fiona Walsh, f
        Li Na Zhang, f, Wei Zhang, m
        Omar Siddiqui, m, Nadia Siddiqui, f
        Priya Iyer, f, Anand Iyer, m`,
    },
    {
      course_name: 'Grade 10',
      name: 'Science and technology',
      age: 15,
      students: `
        Aiko Tanaka, f, Yuki Tanaka, f
        Bruno Costa, m, Paulo Costa, m
        Charlotte Evans, f, Megan Evans, f
        Dmitri Petrov, m, Olga Petrov, f
        Emeka Okafor, m, Ruth Okafor, f
        Eva Novak, f, Jan Novak, m
        Florence Mwangi, f, Esther Mwangi, f
        Henrik Jensen, m, Mikkel Jensen, m
        Jasmine Kaur, f, Harpreet Kaur, f
        Luca Romano, m, Giulia Romano, f
        Sofia Ramirez, f, Lucia Ramirez, f
        William Whitfield, m, Samuel Whitfield, m`,
    },
  ],
};
