import { Id, Model } from './model';

/** Who the user is at the learning service. */
export interface Learner {
  id: Id;
  /** "Instructor", "Admin" or "Learner". */
  role: string;
}

/** Tokens of the learning service, texts after a renewal, or its user. */
export class VoblyAuth extends Model {
  declare accessToken: string | { token: string; refreshToken: string };
  declare refreshToken: string;
  declare user?: Learner;
}

/** With the server's own names, also deeper in. */
export interface Course {
  id: Id;
  name: string;
  code?: string | null;
  counts?: { topics?: number };
  images?: { thumbnail?: string };
}

/** The courses that the learning service lists for a learner. */
export class Courses extends Model {
  declare courses?: Course[] | null;
}
