import type { Student } from './people.ts';
import { daysFromNow } from './samples.ts';
import { perSchool, type School } from './schools.ts';

export interface Question {
  text: string;
  mark: number;
  /** Without options, the student writes a text, and a teacher marks it. */
  options?: string[];
  /** The index of the correct option. */
  correctOption?: number;
}

export interface OnlineExam {
  id: number;
  name: string;
  /** In minutes. 0 means no limit. */
  maximum_time: number;
  pass_percentage: number;
  questions: Question[];
  /** The fault that this exam simulates. */
  fault?: 'blocked' | 'leads to the dashboard';
}

export interface Attempt {
  id: number;
  exam: OnlineExam;
  student: Student;
  start: Date;
  end: Date;
  /** The index of the chosen option, or a text. Undefined if the student skipped the question. */
  answers: (number | string | undefined)[];
}

const QUESTIONS: Question[] = [
  {
    text: 'Which of these is a <b>prime</b> number?',
    mark: 1,
    options: ['21', '23', '27'],
    correctOption: 1,
  },
  {
    text: 'Water boils at sea level at …',
    mark: 2,
    options: ['90 °C', '100 °C', '110 °C', '120 °C'],
    correctOption: 1,
  },
  { text: 'Why does ice float? See www.riverside.example/ice', mark: 5 },
];

export const onlineExamsOf = perSchool((): OnlineExam[] => [
  { id: 501, name: 'Science quiz', maximum_time: 30, pass_percentage: 40, questions: QUESTIONS },
  {
    id: 502,
    name: 'Mental arithmetic',
    maximum_time: 0,
    pass_percentage: 50,
    questions: QUESTIONS.slice(0, 2),
  },
  {
    id: 503,
    name: 'History: from the first railway to the last steam engine, and what came between',
    maximum_time: 1,
    pass_percentage: 33.5,
    questions: QUESTIONS,
    fault: 'blocked',
  },
  {
    id: 504,
    name: 'Geography',
    maximum_time: 45,
    pass_percentage: 40,
    questions: QUESTIONS,
    fault: 'leads to the dashboard',
  },
]);

/** All students took a long exam three weeks ago. */
export const attemptsOf = perSchool((school): Attempt[] => {
  const questions = Array.from({ length: 12 }, (_, index) => QUESTIONS[index % 2]);
  const exam = { id: 499, name: 'Entrance test', maximum_time: 60, pass_percentage: 40, questions };
  return school.students.map((student) => ({
    id: 60_000 + student.id,
    exam,
    student,
    start: daysFromNow(-21, '10:00'),
    end: daysFromNow(-21, '10:42'),
    answers: questions.map((_, index) => (index === 3 ? undefined : index % 3)),
  }));
});

export function addAttempt(
  school: School,
  exam: OnlineExam,
  student: Student,
  answers: Attempt['answers'],
): void {
  const attempts = attemptsOf(school);
  const end = new Date();
  const start = new Date(end.getTime() - 10 * 60_000);
  attempts.push({ id: 70_000 + attempts.length, exam, student, start, end, answers });
}

export const marksFor = (
  { correctOption, mark }: Question,
  answer: Attempt['answers'][number],
): number => (correctOption !== undefined && answer === correctOption ? mark : 0);

/** The score of an attempt. It is not final while a teacher still has to mark a text. */
export function resultOf({ exam, answers }: Attempt) {
  const sum = (numbers: number[]) => numbers.reduce((all, number) => all + number, 0);
  const total_score = sum(
    exam.questions.map((question, index) => marksFor(question, answers[index])),
  );
  const max_marks = sum(exam.questions.map(({ mark }) => mark));
  const answers_evaluated = exam.questions.every(({ options }) => options);
  return {
    exam_name: exam.name,
    total_score,
    max_marks,
    answers_evaluated,
    is_passed: (total_score / max_marks) * 100 >= exam.pass_percentage,
  };
}
