/*
 * Describes one school as data, with a default for the whole school and exceptions in single
 * classes. The subjects at the top level pair each subject with a teacher, and the Grade 10 class
 * brings its own list, in which Mathematics and English have other teachers than in the general
 * one. Tutors, teachers and the entries of otherAccounts are all given by full name, and each of
 * these names must match a line in employees letter by letter. A guardian can be an employee too,
 * as two Grade 5 students show, so one name can stand for both roles.
 */
import type { SchoolData } from '../records/people.ts';

/**
 * The lines vary in length, so a reader can't count on a fixed number of fields. In Grade 7 one
 * student has no guardian, two have two guardians, and the other 57 of the 60 have one. In the
 * Grade 10 subjects, Philosophy stops after its code, Sports joins two teachers with "&", and
 * French and Art and music share a fourth field. Grade 10 is also the one class with an
 * attendance_type, and Grade 11 names no tutor. One employee may tutor two classes, here Grade 5 A
 * and Grade 7.
 */
export const riverside: SchoolData = {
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
  amPm: ['AM', 'PM'],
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
    Dominic Achterberg-Villanueva, m, Bus driver and caretaker of the east building, Facilities, Transport
    Naledi Dube, f, English teacher, Languages, Teacher`,
  otherAccounts: {
    careful: 'Halima Yusuf',
    newcomer: 'Dominic Achterberg-Villanueva',
    former: 'Stephen Park',
    'demo.teacher': 'Peter Nowak',
  },
  subjects: `
    Mathematics, MAT, Tomas Berg
    English, ENG, Naledi Dube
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
      tutor: 'Tomas Berg',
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
      tutor: 'Adaeze Nwosu',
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
      tutor: 'Ravi Subramaniam',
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
      tutor: 'Leila Farouk',
      attendance_type: 'SubjectWise',
      subjects: `
        Mathematics, MAT, Ingrid Solberg
        English, ENG, Leila Farouk
        Physics, PHY, Ingrid Solberg
        Biology and chemistry, BIO, Ravi Subramaniam
        History and civics, HIS, Adaeze Nwosu
        French, FRE, Camille Laurent, Languages and arts
        Art and music, ART, Oliver Grant, Languages and arts
        Sports, SPO, Peter Nowak & Adaeze Nwosu
        Philosophy, PHI`,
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
    {
      course_name: 'Grade 7',
      name: 'East and west wing',
      age: 12,
      tutor: 'Tomas Berg',
      students: `
        Abigail Abbott, f, Anton Abbott, m
        Aaron Adjei, m, Denise Adjei, f
        Aisha Almeida, f, Gita Almeida, f
        Basil Andersson, m, Joao Andersson, m, Petra Andersson, f
        Alma Baptiste, f, Mona Baptiste, f
        Cyrus Becker, m, Petra Becker, f
        Bianca Bianchi, f, Thomas Bianchi, m
        Dario Chaudhry, m, Birgit Chaudhry, f
        Camila Cohen, f, Elif Cohen, f
        Elias Dahl, m, Henry Dahl, m
        Dalia Diaz, f, Kamila Diaz, f
        Finn Dubois, m, Nicole Dubois, f
        Edith Eriksen, f
        Gustav Fernandes, m, Ursula Fernandes, f
        Emilia Fischer, f, Carmen Fischer, f
        Hassan Gallagher, m, Farid Gallagher, m
        Fatima Garcia, f, Irene Garcia, f
        Idris Hakimi, m, Laura Hakimi, f
        Greta Hoffmann, f, Otto Hoffmann, m
        Jasper Ibrahim, m, Silvia Ibrahim, f
        Hazel Ivanova, f, Agnes Ivanova, f, Anton Ivanova, m
        Kofi Jankowski, m, David Jankowski, m
        Imani Johnson, f, Gita Johnson, f
        Leo Kamara, m, Joyce Kamara, f
        Ivy Khan, f, Marco Khan, m
        Mateo Koch, m, Petra Koch, f
        Jana Larsen, f, Tamara Larsen, f
        Nikhil Lopez, m, Bernard Lopez, m
        Karla Malik, f, Elif Malik, f
        Oscar Marino, m, Hilda Marino, f
        Leonie Mendes, f, Kwame Mendes, m
        Pavel Murphy, m, Nicole Murphy, f
        Malaika Nakamura, f, Rosa Nakamura, f
        Quentin Nielsen, m, Walter Nielsen, m
        Mei Obi, f, Carmen Obi, f
        Rafael Olsen, m, Francesca Olsen, f
        Nora Orlov, f, Imran Orlov, m
        Samir Pereira, m, Laura Pereira, f
        Olivia Pham, f, Odile Pham, f
        Tariq Quinn, m, Stefan Quinn, m
        Paula Rahman, f, Agnes Rahman, f
        Ulrich Reyes, m, Denise Reyes, f
        Rania Rossi, f, Gregor Rossi, m
        Viktor Sato, m, Joyce Sato, f
        Saoirse Schmidt, f, Mona Schmidt, f
        Wyatt Singh, m, Patrick Singh, m
        Tessa Sousa, f, Tamara Sousa, f
        Xavier Stewart, m, Birgit Stewart, f
        Uma Svensson, f, Erik Svensson, m
        Yannick Taylor, m, Hilda Taylor, f
        Valentina Torres, f, Kamila Torres, f
        Zain Traore, m, Nils Traore, m
        Wanda Vasquez, f, Rosa Vasquez, f
        Arjun Virtanen, m, Ursula Virtanen, f
        Yara Wagner, f, Carlos Wagner, m
        Boris Weber, m, Francesca Weber, f
        Zofia Wilson, f, Irene Wilson, f
        Conor Wolff, m, Louis Wolff, m
        Zara Yilmaz, f, Odile Yilmaz, f
        Emil Zimmermann, m, Silvia Zimmermann, f`,
    },
    { course_name: 'Grade 11', name: 'A', age: 16, subjects: '', students: '' },
  ],
};
