import { calculatepercentage, CourseDetails, isMarked, nextStep, stepsOf, Topics } from './topics';

/** "A+ (A1+ A2) B": a plus marks a completed lecture, and brackets contain the sub-lectures. */
const topic = (id: number, text: string) => ({
  id,
  children: [...text.matchAll(/(\w+)(\+?)(?: \((.*?)\))?/g)].map(([, name, done, below = '']) => ({
    id: name,
    completed: done ? 1 : false,
    children: below
      .split(' ')
      .filter(Boolean)
      .map((text) => ({ id: text.replace('+', ''), completed: text.endsWith('+') })),
  })),
});
const topics = (...texts: string[]) =>
  new CourseDetails({ topics: texts.map((text, index) => topic(index + 1, text)) }).topics!;

it.each([
  ['A+ (A1+ A2) B (B1+)', 40],
  ['A+ (A1+) B+', 100],
  ['A+ B+ C', 66],
  ['A (A1+)', 0],
  ['', 0],
])('in "%s", %i percent are completed', (text, percentage) =>
  expect(calculatepercentage(topics(text)[0])).toBe(percentage),
);

it('puts each lecture before its sub-lectures', () => {
  const ids = topics('A (A1 A2) B', '', 'C').flatMap(stepsOf);
  expect(ids.map(({ lecture }) => lecture.id)).toEqual(['A', 'A1', 'A2', 'B', 'C']);
  expect(stepsOf(new Topics({ id: 1, children: null }))).toEqual([]);
});

it.each([
  [['A+ (A1+ A2) B (B1+)'], [1, 'A', 'A2']],
  [
    ['A+', 'B (B1)'],
    [2, 'B', null],
  ],
  [['A+', ''], undefined],
])('continues %j with the lecture %j', (texts, ids) => {
  const next = nextStep(topics(...texts));
  expect(next && [next.topicid, next.childid, next.subchildid]).toEqual(ids);
});

it.each([
  ['complete', { percent: 100, progress_status: 'complete' }, true],
  ['complete', { percent: 50, progress_status: 'complete' }, false],
  ['complete', { percent: null, progress_status: 'incomplete' }, false],
  ['incomplete', { percent: null, progress_status: 'incomplete' }, true],
  ['incomplete', { progress_status: 'incomplete' }, true],
  ['incomplete', { percent: 0, progress_status: 'incomplete' }, false],
  ['incomplete', undefined, false],
] as const)('after a request for "%s", %j confirms it: %s', (status, topic, marked) =>
  expect(isMarked(topic, status)).toBe(marked),
);
