import { Location } from '@angular/common';
import { inject } from '@angular/core';

/**
 * Returns the data that the previous page has passed with `navigateForward('/album', { state: { album } })`:
 * `readonly album = pageState<{ album: Album }>('album').album`. If a link in a browser opens the page without
 * this data, the function throws an error, and the app opens the tabs instead.
 */
export function pageState<State extends object>(...requiredNames: (keyof State & string)[]): State {
  const state = (inject(Location).getState() ?? {}) as State;
  const missing = requiredNames.find((name) => state[name] === undefined);
  if (missing) throw new Error(`The page was opened without its "${missing}".`);
  return state;
}
