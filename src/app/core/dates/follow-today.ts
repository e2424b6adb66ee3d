import { effect, untracked, WritableSignal } from '@angular/core';
import { onReturn } from '../platform/outside';
import { dayText } from './dates';
import { today } from './today';

/**
 * For a page with a day that the user can choose: `followToday(this.day, () => !this.changed())`. If the page
 * shows today, it shows the new day after midnight, or when the user returns to the app the next day. If the
 * page has unsaved changes then, it waits until the user has saved them and returns to the app again.
 * If the user can't choose the day, use `onNewDay`.
 */
export function followToday(
  day: WritableSignal<string>,
  mayChangeDay: () => boolean = () => true,
): void {
  let followedDay = dayText(today());
  const follow = () => {
    const isFollowing = day() === followedDay;
    if (isFollowing && !mayChangeDay()) return;
    followedDay = dayText(today());
    if (isFollowing) day.set(followedDay);
  };
  effect(() => {
    today();
    // Also runs when the user chooses another day. From then on, the page doesn't follow the old one.
    day();
    untracked(follow);
  });
  onReturn(follow);
}
