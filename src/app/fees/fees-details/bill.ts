import { Amount, amountIn } from '../../core/texts/amounts';
import { FeesDetail } from '../models';

interface Section {
  heading?: string;
  /** For a group of discounts: the key of its title. If the dictionary lacks the key, the title is `name`. */
  group?: { key: string; name: string };
  lines: { name: string; amount: string }[];
}

export const isNotZero = (amount?: Amount | null): boolean => amountIn(amount) !== 0;

const keyOf = (name: string): string => String(name).replace(/[- ]/g, '_').toLowerCase();

const linesOf = (lines?: { name: string; amountWithPrecision: string }[] | null) =>
  (lines ?? []).map(({ name, amountWithPrecision: amount }) => ({ name, amount }));

/** The amounts that a fee consists of, in sections. Headings are keys of texts. */
export function sectionsOf(fee: FeesDetail): Section[] {
  const { totalDiscount, totalFine } = fee.summary ?? {};
  const discounts = isNotZero(totalDiscount)
    ? (fee.discounts ?? []).filter(({ name, data }) => name || data?.length)
    : [];
  const fines = isNotZero(totalFine) ? (fee.fine ?? []) : [];
  const sections: Section[] = [
    { heading: 'fees_details.particulars', lines: linesOf(fee.particulars) },
    ...discounts.map(({ name, data }, index) => ({
      heading: index ? undefined : 'fees_details.discounts',
      group: name ? { key: `fees_details.${keyOf(name)}`, name } : undefined,
      lines: linesOf(data),
    })),
    {
      heading: 'fees_details.fines',
      lines: fines.map(({ fineName: name, fineAmountWithPrecision: amount }) => ({ name, amount })),
    },
    { heading: 'fees_details.taxes', lines: fee.taxEnabled ? linesOf(fee.taxes) : [] },
  ];
  return sections.filter(({ group, lines }) => group || lines.length);
}

/** The totals below the sections. Totals of zero are left out. */
export function totalsOf({ summary, taxEnabled }: FeesDetail): [key: string, Amount][] {
  const { totalFees, totalDiscount, totalFine, totalTax } = summary ?? {};
  const totals: [string, Amount | undefined][] = [
    ['fees_details.total_fees', totalFees],
    ['fees_details.total_discount', totalDiscount],
    ['fees_details.total_fine', totalFine],
    ['fees_details.total_tax', taxEnabled ? totalTax : 0],
  ];
  return totals.filter((total): total is [string, Amount] => isNotZero(total[1]));
}
