/*
 * Identifies learners by a token and holds their posts, notes and progress. `mobileTokenOf` joins
 * the school's `client_id` and a person's `user_id` with a dot, and `learnerOf` splits them again
 * to find the person and their role. `recordsOf` takes the same path to get the authors of its
 * sample posts.
 */
import { courses, withDescendants } from './courses.ts';
import { perSchool, type Account, type School } from './schools.ts';

export interface Learner {
  id: number;
  name: string;
  role: 'Instructor' | 'Admin' | 'Learner';
  school: School;
}

export interface Contribution {
  id: number;
  lectureId: number;
  author: Learner;
  body: string;
  /**
   * The key is the voter's user id, so a learner has one vote per post and a new vote replaces the
   * old one.
   */
  votes: Map<number, 1 | -1>;
  comments: Contribution[];
}

export interface Note {
  id: number;
  lectureId: number;
  author: number;
  body: string;
  updated_at: Date;
}

/** The token for signing in to the learning service. Guardians sign in as the child they have chosen. */
export function mobileTokenOf(
  { client_id }: School,
  { employee, students }: Account,
  studentId?: number,
): string {
  // The chosen child comes first, then the employee, then the first child. An account needs at
  // least one of them, or the next line throws.
  const person = students.find(({ id }) => id === studentId) ?? employee ?? students[0];
  return `${client_id}.${person.user_id}`;
}

export function learnerOf(schools: School[], mobileToken = ''): Learner | undefined {
  const [identity, userId] = mobileToken.split('.');
  const school = schools.find(({ client_id }) => client_id === identity);
  const hasUserId = ({ user_id }: { user_id: number }) => user_id === Number(userId);
  const person = school && [...school.employees, ...school.students].find(hasUserId);
  if (!person) return undefined;
  // The account's rights are checked before the list of employees, because an administrator can be
  // in both. A person without an account is never `Admin`.
  const isHead = school.accounts.find(hasUserId)?.rights.includes('administrator');
  const role = isHead ? 'Admin' : school.employees.some(hasUserId) ? 'Instructor' : 'Learner';
  return { id: person.user_id, name: person.full_name, role, school };
}

export const lectures = courses.flatMap(({ topics }) => withDescendants(topics));
/** The lecture with the sample posts. */
export const [, discussedLecture] = lectures;

/** The posts, notes and progress of a school's learners. */
export const recordsOf = perSchool((school) => {
  let lastId = 5000;
  const [head, teacher] = school.employees.map(({ user_id }) =>
    learnerOf([school], `${school.client_id}.${user_id}`),
  );
  const learners = school.students
    .slice(0, 9)
    .map(({ user_id }) => learnerOf([school], `${school.client_id}.${user_id}`)!);
  // Notes take their ids from the same counter through `nextId`. The first post gets 5001, its
  // comment 5002 and the second post 5003.
  const contribution = (lectureId: number, author: Learner, body: string): Contribution => ({
    id: ++lastId,
    lectureId,
    author,
    body,
    votes: new Map(),
    comments: [],
  });
  const posts = Array.from({ length: 60 }, (_, index) => {
    const post = contribution(
      discussedLecture.id,
      index === 57 ? teacher! : learners[index % learners.length],
      index === 57
        ? 'Please bring a torch on Monday.\nA small one will do.'
        : `Question ${index + 1}: why is my shadow longer in the evening?`,
    );
    if (index % 3 === 0) post.votes.set(head!.id, 1);
    if (index % 7 === 0) post.comments.push(contribution(0, teacher!, 'Because the sun is low.'));
    return post;
  });
  return {
    contribution,
    posts,
    notes: [] as Note[],
    nextId: () => ++lastId,
    /** "LEARNER_ID LECTURE_ID" for each completed lecture or quiz. */
    completed: new Set<string>(),
  };
});
