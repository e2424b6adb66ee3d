import { Id, Model } from './model';

/** The user's account in the learning service. */
export interface Learner {
  id: Id;
  /** "Instructor", "Admin" or "Learner". */
  role: string;
}

/** The tokens or the user from the learning service. `accessToken` is a text only after a renewal. */
export class VoblyAuth extends Model {
  declare accessToken: string | { token: string; refreshToken: string };
  declare refreshToken: string;
  declare user?: Learner;
}

/** Has the server's own field names, because `Model` doesn't convert the members of lists. */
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
