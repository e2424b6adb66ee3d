import { Id, Model } from '../core/models/model';

export interface Votes {
  value?: number;
  count?: number;
  /** The user's own: 1 or -1. */
  vote?: number | null;
}

/** A post, or a reply to one. */
export interface Post {
  id: Id;
  userId?: Id;
  user?: { name?: string; role?: string };
  body?: string;
  votes?: Votes;
  /** These only posts have. */
  courseId?: Id;
  topicId?: Id;
  commentsCount?: number;
}

export interface Note {
  id: Id;
  topicId?: Id;
  body?: string;
  updatedAt?: string;
}

export interface Resource {
  id?: Id;
  filename: string;
  filetype?: string;
  /** In bytes. */
  fileSize?: number;
  signedUrl: string;
}

/** What the learning service says about a lecture or a course: each reply holds some of it. */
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
