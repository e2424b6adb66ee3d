import { isSet } from '../core/http/reply';
import { Learner } from '../core/models/learning';
import { Id, Model, sameId } from '../core/models/model';

/** A lecture or a sub-lecture. */
export class TopicChildren extends Model {
  declare id: Id;
  declare name: string;
  declare courseId: Id;
  declare children?: TopicChildren[] | null;
  /** 1 or true if the learner has completed it. */
  declare completed?: unknown;
  /** Truthy if the learner can mark it as completed. */
  declare progress?: unknown;
  /** 1 if its video can be downloaded. */
  declare downloadable?: unknown;
  /** Another hash means another video. */
  declare videoHash?: string | null;
  /** "quiz", or any other lecture. */
  declare nature?: string | null;

  constructor(record?: object) {
    super(record, { children: TopicChildren });
  }
}

export class Topics extends Model {
  declare id: Id;
  declare name: string;
  declare children?: TopicChildren[] | null;

  constructor(record?: object) {
    super(record, { children: TopicChildren });
  }
}

/** The topics of a course, with their lectures. */
export class CourseDetails extends Model {
  declare topics?: Topics[] | null;

  constructor(record?: object) {
    super(record, { topics: Topics });
  }
}

export class CourseConfig extends Model {
  declare course?: {
    progressTracking?: string;
    configuration?: { type?: string; discussion?: string };
  };
}

/** A lecture, and the ids of its place in the course. Pages pass the ids on to the reader. */
export interface Step {
  topicid: Id;
  childid: Id;
  /** Null if the lecture is not a sub-lecture. */
  subchildid: Id | null;
  lecture: TopicChildren;
}

/** The lectures of a topic in reading order. Each lecture comes before its sub-lectures. */
export const stepsOf = ({ id: topicid, children }: Topics): Step[] =>
  (children ?? []).flatMap((lecture) => [
    { topicid, childid: lecture.id, subchildid: null, lecture },
    ...(lecture.children ?? []).map((below) => ({
      topicid,
      childid: lecture.id,
      subchildid: below.id,
      lecture: below,
    })),
  ]);

export const isCompleted = ({ completed }: TopicChildren): boolean => isSet(completed);

export const canBeMarked = ({ progress }: TopicChildren): boolean => !!progress;

/** Whether the video of the lecture can be downloaded. */
export const hasVideo = (lecture: TopicChildren): boolean =>
  canBeMarked(lecture) && isSet(lecture.downloadable);

/** False if the service has replaced the saved video. */
export const isSameVideo = (lecture: TopicChildren, saved: TopicChildren): boolean =>
  sameId(lecture.id, saved.id) && lecture.videoHash === saved.videoHash;

/** The completed part of a topic, in percent. A sub-lecture only counts if its lecture is completed, too. */
export function calculatepercentage(topic: Topics): number {
  const done = (topic.children ?? [])
    .filter(isCompleted)
    .flatMap((lecture) => [lecture, ...(lecture.children ?? []).filter(isCompleted)]);
  return Math.floor((done.length / (stepsOf(topic).length || 1)) * 100);
}

/** The lecture with which the learner continues: the first one that is not completed. */
export const nextStep = (topics: Topics[]): Step | undefined =>
  topics.flatMap(stepsOf).find(({ lecture }) => !isCompleted(lecture));

export type Progress = 'complete' | 'incomplete';

/** Whether the reply confirms the requested status of a lecture. */
export const isMarked = (
  topic: { percent?: number | null; progress_status?: string } | null | undefined,
  status: Progress,
): boolean =>
  topic?.progress_status === status &&
  (status === 'complete' ? topic.percent === 100 : topic.percent == null);

/** Instructors see the courses that they teach. All others, administrators too, see those that they learn. */
export const courseKind = (user: Learner | undefined): 'teaching' | 'learning' =>
  user?.role === 'Instructor' ? 'teaching' : 'learning';
