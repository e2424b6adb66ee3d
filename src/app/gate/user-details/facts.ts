import { AdditionalDetail, GATE_KINDS, GateKind, GateRecord } from '../gate';

/** A label with one or more lines of text. With a `link`, the text is a button that opens it. */
export interface Fact {
  label: string;
  lines: string[];
  link?: string;
}

/** The fields whose values the app translates, with the first part of their text keys. */
const TEXT_GROUPS: Record<string, string | undefined> = {
  status: 'status',
  entryType: 'gate_management',
  userType: 'gate_management',
  visitorType: 'gate_management',
  twoWay: 'user_details',
};

/** Returns the fallback if the key has no text. */
type Translate = (key: string, fallback: string) => string;

/** The facts of a record in the order of `GATE_KINDS`, then the school's additional fields, without empty ones. */
export function factsOf(kind: GateKind, record: GateRecord, translate: Translate): Fact[] {
  const values = record as unknown as Record<string, unknown>;
  const facts = GATE_KINDS[kind].facts.map((field): Fact => {
    const value = values[field];
    const label = translate(`user_details.${labelOf(field, record)}`, field);
    if (field === 'visitorPhotoUrl') {
      const link = typeof value === 'string' && !value.includes('default') ? value : undefined;
      return { label, lines: link ? [record.visitorPhotoFileName || label] : [], link };
    }
    const group = TEXT_GROUPS[field];
    const lines = linesOf(value);
    return {
      label,
      lines: group ? lines.map((line) => translate(`${group}.${line.toLowerCase()}`, line)) : lines,
    };
  });
  const additional = (record.additionalDetails ?? []).map((detail) => ({
    label: detail.label,
    lines: linesOf(additionalValue(detail, translate)),
  }));
  return [...facts, ...additional].filter(({ lines }) => lines.length);
}

function labelOf(field: string, { userType }: GateRecord): string {
  if (field !== 'batchOrDepartment') return field;
  return userType === 'Student' ? 'batch' : 'department';
}

function additionalValue({ type, value, options }: AdditionalDetail, translate: Translate) {
  if (type === 'select') return value == null || value === '' ? '' : options?.[value as string];
  if (type !== 'check_box') return value;
  // The server stores the value of a single check box as text.
  if (value === 't' || value === 'true') return translate('user_details.true', 'True');
  return value === 'f' || value === 'false' ? translate('user_details.false', 'False') : value;
}

const linesOf = (value: unknown): string[] => {
  if (!value) return [];
  const values: unknown[] = typeof value === 'object' ? Object.values(value) : [value];
  return values.map(String);
};

/** The person with the pass has not returned yet, or nobody has approved or denied the visit yet. */
export const isPending = (kind: GateKind, record?: GateRecord): boolean =>
  (kind === 'gatePass' && record?.status === 'return_pending') ||
  (kind === 'userVisit' && record?.status === 'pending');
