/*
 * Runs `figuresOf` on plain data, so no canvas is needed.
 */
import { figuresOf } from './chart';

it('lists the figures of a chart for screen readers, without hidden and missing ones', () => {
  const datasets = [
    { label: 'Cash', data: [300, 0] },
    { label: 'Cheque', data: [120, null] },
    { label: 'Card', data: [50, 60], hidden: true },
  ];
  // The 0 stays, because only values that aren't numbers, like null, drop out. Spaces join the
  // label's two lines.
  expect(figuresOf({ labels: ['Monday', ['Tuesday', 'morning']], datasets })).toEqual([
    'Monday: Cash 300, Cheque 120',
    'Tuesday morning: Cash 0',
  ]);
  expect(figuresOf({ labels: ['Present'], datasets: [{ data: [93.4] }] })).toEqual([
    'Present: 93.4',
  ]);
});
