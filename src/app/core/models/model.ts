import { entriesIn } from '../http/reply';
import { Transformer } from './transformer';

/** Servers send the id of a record as a number or as a text. */
export type Id = string | number;

/** Compares ids that one reply has as a number and another as a text. A missing id equals nothing. */
export const sameId = (one?: Id | null, other?: Id | null): boolean =>
  one != null && String(one) === String(other);

const transformer = new Transformer();

type MemberModels = Record<string, new (member: object) => object>;

/**
 * A server record under camelCase names. A model class declares the fields that screens read and
 * passes the list fields whose members are models of their own:
 *
 *     class Timetable extends Model {
 *       declare periods: TimetablePeriod[];
 *       constructor(record?: object) {
 *         super(record, { periods: TimetablePeriod });
 *       }
 *     }
 */
export abstract class Model {
  constructor(record?: object, members: MemberModels = {}) {
    if (!record) return;
    const fields = transformer.fromUnderscoreToCamelCase(record);
    for (const [name, Member] of Object.entries(members)) {
      const list = fields[name];
      if (Array.isArray(list))
        fields[name] = entriesIn<object>(list).map((member) => new Member(member));
    }
    Object.assign(this, fields);
  }
}
