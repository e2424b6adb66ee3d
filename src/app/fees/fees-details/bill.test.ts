import { FeesDetail } from '../models';
import { sectionsOf, totalsOf } from './bill';

const line = { name: 'Train', amount_with_precision: '9.00' };
const bill = {
  tax_enabled: true,
  summary: { total_fees: '9.00', total_discount: 1, total_fine: 2, total_tax: 3 },
  particulars: [line],
  discounts: [
    { name: 'Student category-wise', data: [line] },
    { name: 'Batch-wise', data: null },
  ],
  fine: [{ fine_name: 'Late', fine_amount_with_precision: '2.00' }],
  taxes: [line],
};
const keys = (record: object) => {
  const fee = new FeesDetail(record);
  const shown = sectionsOf(fee).map(({ heading, group }) => heading ?? group?.key);
  return [...shown, ...totalsOf(fee).map(([key]) => key)].map((key) => key?.split('.')[1]);
};

it.each<[change: object, shown: string[]]>([
  [
    {},
    ['particulars', 'discounts', 'batch_wise', 'fines', 'taxes'].concat([
      'total_fees',
      'total_discount',
      'total_fine',
      'total_tax',
    ]),
  ],
  [{ summary: { total_discount: 0, total_fine: '0.00' } }, ['particulars', 'taxes']],
  [{ tax_enabled: false, summary: { total_tax: 3 }, particulars: null }, []],
])('a bill with %j shows %j', (change, shown) => {
  expect(keys({ ...bill, ...change })).toEqual(shown);
});

it('gives each group of discounts its own title', () => {
  const [, discounts] = sectionsOf(new FeesDetail(bill));
  expect(discounts.group?.key).toBe('fees_details.student_category_wise');
  expect(discounts.lines).toEqual([{ name: 'Train', amount: '9.00' }]);
});
