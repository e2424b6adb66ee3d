import { Learner } from '../core/models/learning';
import { Id, Model, sameId } from '../core/models/model';

/** A vote on a post. "cancel" removes the user's vote. */
export type VoteKind = 'up' | 'down' | 'cancel';

export interface Votes {
  value?: number;
  count?: number;
  /** The user's own vote: 1 or -1. */
  vote?: number | null;
}

/** A post, or a reply to one. */
export interface Post {
  id: Id;
  userId?: Id | null;
  user?: { name?: string; role?: string } | null;
  body?: string;
  votes?: Votes | null;
  /** Only posts in a list have the following fields. */
  courseId?: Id;
  /** The id of the lecture. */
  topicId?: Id;
  commentsCount?: number;
}

export interface Note {
  id: Id;
  courseId?: Id;
  /** The id of the lecture. */
  topicId?: Id;
  body?: string;
  updatedAt?: string;
}

/** A file of a lecture. */
export interface Resource {
  id?: Id;
  filename: string;
  filetype?: string;
  /** In bytes. */
  fileSize?: number;
  signedUrl: string;
}

/** A reply of the learning service about a course or a lecture. Each reply has only some of the fields. */
export class LearningData extends Model {
  declare details?: { description?: string | null } | null;
  declare posts?: Post[] | null;
  declare post?: Post | null;
  declare comments?: Post[] | null;
  declare notes?: Note[] | null;
  declare note?: Note | null;
  declare resources?: Resource[] | null;

  constructor(record?: object | null) {
    super(record ?? undefined, {
      posts: LearningData,
      comments: LearningData,
      notes: LearningData,
      resources: LearningData,
    });
  }
}

/** A second tap on the same thumb removes the vote. */
export function voteKind(votes: Votes | null | undefined, tapped: 'up' | 'down'): VoteKind {
  const own = { 1: 'up', [-1]: 'down' }[votes?.vote ?? 0];
  return own === tapped ? 'cancel' : tapped;
}

/** Instructors and administrators may delete all posts. Learners may only delete their own. */
export function mayDelete(learner: Learner | undefined, { userId }: Post): boolean {
  if (learner?.role === 'Instructor' || learner?.role === 'Admin') return true;
  return sameId(userId, learner?.id);
}
