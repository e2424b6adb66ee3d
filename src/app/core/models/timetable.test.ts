import { Timetable } from './timetable';

describe('Timetable', () => {
  const subjects = (...periods: [subject_name: string, start_time: string | null][]) =>
    new Timetable({
      periods: periods.map(([subject_name, start_time]) => ({ subject_name, start_time })),
    }).periods?.map((period) => period.subjectName);

  it('sorts the periods by their start', () => {
    expect(subjects(['C', '01:00 PM'], ['A', '09:00 AM'], ['B', '11:30 AM'])).toEqual([
      'A',
      'B',
      'C',
    ]);
    expect(subjects(['B', '11:00'], ['A', '09:00'])).toEqual(['A', 'B']);
  });

  it('does not move periods without a valid start', () => {
    expect(subjects(['A', null], ['B', 'noon'], ['C', ''])).toEqual(['A', 'B', 'C']);
  });

  it('converts the teachers of each period', () => {
    const { periods } = new Timetable({
      periods: [{ employee_data: [{ employee_name: 'Tomas Berg' }] }],
    });
    expect(periods?.[0].employeeData?.[0].employeeName).toBe('Tomas Berg');
  });
});
