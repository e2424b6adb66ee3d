import { Id, Model } from '../../core/models/model';

/** A student or an employee. For employees, `batchId` and `batchName` are about their department. */
export class GatePersonData extends Model {
  declare id: Id;
  /**
   * Identifies the person in a record. Only the employee whom a visitor wants to see, and requests for
   * guardians, need `id`.
   */
  declare userId: Id;
  declare fullName: string;
  declare admissionNo?: string;
  declare batchId?: Id | null;
  declare batchName?: string;
}

/** A class or a department. */
export class GateBatchData extends Model {
  declare id: Id;
  declare fullName: string;
}

export type PersonKind = 'student' | 'employee';

/** The value of a field for a person. `person` is undefined until the user chooses somebody. */
export interface PersonChoice {
  text: string;
  person?: GatePersonData;
}

/** Entries, passes and some visits need the user account of the person. */
export const hasAccount = ({ userId }: GatePersonData): boolean => !!userId;

/** The person in a form, and the field for their class or department. */
export interface PersonInGroup {
  name: PersonChoice;
  batch?: Id;
}

const isSame = (a?: Id | null, b?: Id | null) => String(a ?? '') === String(b ?? '');

/** Updates the group after a change of the person, and the person after a change of the group. Returns a copy. */
export function matchPersonAndGroup<Form extends PersonInGroup>(
  form: Form,
  before: PersonInGroup,
): Form {
  const { name, batch } = form;
  const groupOfPerson = name.person?.batchId;
  if (name === before.name) {
    const isInGroup = groupOfPerson == null || isSame(groupOfPerson, batch);
    return { ...form, name: isInGroup ? name : { text: '' } };
  }
  if (name.person) return { ...form, batch: groupOfPerson ?? batch };
  // If the person is removed, the group is removed too, because the next person may be in another one.
  return { ...form, batch: before.name.person ? undefined : batch };
}

/** The class or department of a person, and the number if another person in the list looks the same. */
export function distinguishingDetails(
  person: GatePersonData,
  people: GatePersonData[],
): (string | undefined)[] {
  const looksTheSame = (other: GatePersonData) =>
    other !== person && other.fullName === person.fullName && other.batchName === person.batchName;
  return [person.batchName, people.some(looksTheSame) ? person.admissionNo : undefined];
}

/** The options of a field for a class or a department. */
export const optionsFor = (groups: GateBatchData[] | undefined) =>
  groups?.map(({ id, fullName }) => ({ id, name: fullName }));

/**
 * Finds the owner of a scanned card in the search results. For card 12, the server also sends people with
 * longer numbers, such as 120. If a number doesn't contain the code at all, the server has found the person
 * by another code on the card, so the result is right.
 */
export function ownerOf(people: GatePersonData[], code: string): GatePersonData | undefined {
  const cardCode = code.trim().toLowerCase();
  const numberOf = ({ admissionNo = '' }: GatePersonData) => String(admissionNo).toLowerCase();
  return (
    people.find((person) => numberOf(person) === cardCode) ??
    people.find((person) => !numberOf(person).includes(cardCode))
  );
}
