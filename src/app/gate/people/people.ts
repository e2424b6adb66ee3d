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

/** A person and the group that a form shows beside him. */
export interface PersonInGroup {
  name: PersonChoice;
  batch: string | null;
}

/** The group comes with a person who is picked, and goes with him: the next one may be in another. */
export function withPerson(
  { name: { person: former }, batch }: PersonInGroup,
  name: PersonChoice,
): PersonInGroup {
  if (!name.person) return { name, batch: former ? null : batch };
  const home = name.person.batchId;
  return { name, batch: home == null ? batch : String(home) };
}

/** Nobody stays who belongs to another group. */
export function withGroup({ name }: PersonInGroup, batch: string | null): PersonInGroup {
  const home = name.person?.batchId;
  return { name: home == null || String(home) === batch ? name : { text: '' }, batch };
}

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
