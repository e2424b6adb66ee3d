import { isSet } from '../core/http/reply';
import { Learner } from '../core/models/learning';
import { Id, Model, sameId } from '../core/models/model';

/** A lecture, or a sub-lecture below one. */
export class TopicChildren extends Model {
  declare id: Id;
  declare name: string;
  declare courseId: Id;
  declare children?: TopicChildren[] | null;
  /** 1 or true. */
  declare completed?: unknown;
  /** Whether the learner can mark it. */
  declare progress?: unknown;
  /** 1 where there is a video to keep. */
  declare downloadable?: unknown;
  /** Changes with the video. */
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

/** All that a course teaches. */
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

/** A lecture with its place in the course, as pages hand it on. */
export interface Step {
  topicid: Id;
  childid: Id;
  /** Null where the lecture itself is meant. */
  subchildid: Id | null;
  lecture: TopicChildren;
}

/** The lectures of a topic in the order in which they are read, each before those below it. */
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

/** Whether the learner can mark it. */
export const hasProgress = ({ progress }: TopicChildren): boolean => !!progress;

/** Whether it has a video to keep on the phone. */
export const hasVideo = (lecture: TopicChildren): boolean =>
  hasProgress(lecture) && isSet(lecture.downloadable);

/** The service may put a new video in the place of one that was saved. */
export const isSameVideo = (one: TopicChildren, other: TopicChildren): boolean =>
  sameId(one.id, other.id) && one.videoHash === other.videoHash;

/** How much of a topic is done, from 0 to 100. What lies below an open lecture does not count. */
export function calculatepercentage(topic: Topics): number {
  const done = (topic.children ?? [])
    .filter(isCompleted)
    .flatMap((lecture) => [lecture, ...(lecture.children ?? []).filter(isCompleted)]);
  return Math.floor((done.length / (stepsOf(topic).length || 1)) * 100);
}

/** Where the learner goes on: the first lecture that is not done. */
export const nextStep = (topics: Topics[]): Step | undefined =>
  topics.flatMap(stepsOf).find(({ lecture }) => !isCompleted(lecture));

export type Progress = 'complete' | 'incomplete';

/** Whether the service has marked a lecture as it was asked to. */
export const isMarked = (
  topic: { percent?: number | null; progress_status?: string } | null | undefined,
  status: Progress,
): boolean =>
  topic?.progress_status === status &&
  (status === 'complete' ? topic.percent === 100 : topic.percent == null);

/** Which courses somebody is shown: an administrator those that he learns. */
export const courseKind = (user: Learner | undefined): 'teaching' | 'learning' =>
  user?.role === 'Instructor' ? 'teaching' : 'learning';
