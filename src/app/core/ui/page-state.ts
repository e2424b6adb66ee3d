import { Location } from '@angular/common';
import { inject } from '@angular/core';

/**
 * What the page before has handed on. A page that is opened without what it needs breaks off, and
 * the app opens the tabs in its place: `readonly album = pageState<{ album: Album }>('album').album`
 */
export function pageState<State extends object>(...needed: (keyof State & string)[]): State {
  const state = (inject(Location).getState() ?? {}) as State;
  const missing = needed.find((name) => state[name] === undefined);
  if (missing) throw new Error(`The page was opened without its "${missing}".`);
  return state;
}
