import { Model } from './model';

/** Tokens of the learning service: texts after a renewal. */
export class VoblyAuth extends Model {
  declare accessToken: string;
  declare refreshToken: string;
}

/** The courses that the learning service lists for a learner. */
export class Courses extends Model {
  declare courses?: object[];
}
