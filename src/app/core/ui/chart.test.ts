import { figuresOf } from './chart';

it('tells the figures of a chart in words, without what is hidden or missing', () => {
  const datasets = [
    { label: 'Cash', data: [300, 0] },
    { label: 'Cheque', data: [120, null] },
    { label: 'Card', data: [50, 60], hidden: true },
  ];
  expect(figuresOf({ labels: ['Monday', ['Tuesday', 'morning']], datasets })).toEqual([
    'Monday: Cash 300, Cheque 120',
    'Tuesday morning: Cash 0',
  ]);
  expect(figuresOf({ labels: ['Present'], datasets: [{ data: [93.4] }] })).toEqual([
    'Present: 93.4',
  ]);
});
