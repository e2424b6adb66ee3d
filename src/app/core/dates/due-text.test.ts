import { dayjs } from './dates';
import { dueText } from './due-text';

describe('dueText', () => {
  it.each([
    { hours: 50, text: 'fees_details.due_in 3' },
    { hours: 30, text: 'fees_details.due_in 2' },
    { hours: 0.5, text: 'events.due_in_1_day 1' },
    { hours: -0.5, text: 'events.due_in_1_day 1' },
    { hours: -2, text: 'events.due_today 1' },
    { hours: -25, text: 'fees_details.days_passed 1' },
    { hours: -50, text: 'fees_details.days_passed 2' },
  ])('finds the text for a fee that is due in $hours hours', ({ hours, text }) => {
    const now = dayjs('2024-05-01T12:00:00');
    const { key, diffDays } = dueText(now.add(hours * 60, 'minutes').format(), now)!;
    expect(`${key} ${diffDays}`).toBe(text);
  });
});
