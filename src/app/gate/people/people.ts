import { Id, Model } from '../../core/models/model';

/** A student or an employee, whose department is his batch here. */
export class GatePersonData extends Model {
  declare id: Id;
  /** What records of the gate call a person; guardians are asked for by the `id`. */
  declare userId: Id;
  declare fullName: string;
  declare admissionNo?: string;
  declare batchId?: Id | null;
  declare batchName?: string;
}

/** A batch or a department. */
export class GateBatchData extends Model {
  declare id: Id;
  declare fullName: string;
}

export type PersonKind = 'student' | 'employee';

/** What stands in a field for a person; words alone name nobody. */
export interface PersonChoice {
  text: string;
  person?: GatePersonData;
}

/** Records name people by their user account; who has none can't be named. */
export const hasAccount = ({ userId }: GatePersonData): boolean => !!userId;

/** A person and the group that a form shows beside him. */
export interface PersonInGroup {
  name: PersonChoice;
  batch?: Id;
}

const isSame = (one?: Id | null, other?: Id | null) => String(one ?? '') === String(other ?? '');

/** Keeps person and group together, whichever of them has just changed. Answers a copy. */
export function together<Form extends PersonInGroup>(form: Form, before: PersonInGroup): Form {
  const { name, batch } = form;
  const home = name.person?.batchId;
  // Nobody stays who belongs to another group.
  if (name === before.name)
    return { ...form, name: home == null || isSame(home, batch) ? name : { text: '' } };
  // The group comes with a person who is picked, and goes with him: the next one may be in another.
  if (name.person) return { ...form, batch: home ?? batch };
  return { ...form, batch: before.name.person ? undefined : batch };
}

/** What tells somebody apart from others: his batch, and his number where that is not enough. */
export function whereabouts(one: GatePersonData, among: GatePersonData[]): (string | undefined)[] {
  const isTwin = (other: GatePersonData) =>
    other !== one && other.fullName === one.fullName && other.batchName === one.batchName;
  return [one.batchName, among.some(isTwin) ? one.admissionNo : undefined];
}

/** The choices of a field for a group. */
export const optionsFor = (groups: GateBatchData[] | undefined) =>
  groups?.map(({ id, fullName }) => ({ id, name: fullName }));

/**
 * Whom a scanned card belongs to. Searches find longer numbers, too, and 120 is not the owner of card 12;
 * where the numbers don't look like the code at all, the school knows better.
 */
export function ownerOf(people: GatePersonData[], code: string): GatePersonData | undefined {
  const wanted = code.trim().toLowerCase();
  const numberOf = ({ admissionNo = '' }: GatePersonData) => String(admissionNo).toLowerCase();
  return (
    people.find((person) => numberOf(person) === wanted) ??
    people.find((person) => !numberOf(person).includes(wanted))
  );
}
