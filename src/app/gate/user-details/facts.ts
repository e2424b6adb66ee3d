import { AdditionalDetail, GATE_KINDS, GateKind, GateRecord } from '../gate';

/** One line of a record, or several; `link` is where its words lead. */
export interface Fact {
  label: string;
  lines: string[];
  link?: string;
}

/** Fields with words of the system; a school's own words stay as they are. */
const TEXTS: Record<string, string | undefined> = {
  status: 'status',
  entryType: 'gate_management',
  userType: 'gate_management',
  visitorType: 'gate_management',
  twoWay: 'user_details',
};

/** The text of a key, or the one given where there is none. */
type Translate = (key: string, otherwise: string) => string;

/** What a record says, in the order of its kind, the school's own fields at the end. What is empty stays out. */
export function factsOf(kind: GateKind, record: GateRecord, translate: Translate): Fact[] {
  const known = record as unknown as Record<string, unknown>;
  const facts = GATE_KINDS[kind].facts.map((field): Fact => {
    const value = known[field];
    const label = translate(`user_details.${labelOf(field, record)}`, field);
    if (field === 'visitorPhotoUrl') {
      const link = typeof value === 'string' && !value.includes('default') ? value : undefined;
      return { label, lines: link ? [record.visitorPhotoFileName || label] : [], link };
    }
    const texts = TEXTS[field];
    const lines = linesOf(value);
    return {
      label,
      lines: texts ? lines.map((one) => translate(`${texts}.${one.toLowerCase()}`, one)) : lines,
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
  // As a column of letters has it.
  if (value === 't' || value === 'true') return translate('user_details.true', 'True');
  return value === 'f' || value === 'false' ? translate('user_details.false', 'False') : value;
}

const linesOf = (value: unknown): string[] => {
  if (!value) return [];
  const values: unknown[] = typeof value === 'object' ? Object.values(value) : [value];
  return values.map(String);
};

/** A pass whose owner is still out, or a visitor who has no answer. */
export const isWaiting = (kind: GateKind, record?: GateRecord): boolean =>
  (kind === 'gatePass' && record?.status === 'return_pending') ||
  (kind === 'userVisit' && record?.status === 'pending');
