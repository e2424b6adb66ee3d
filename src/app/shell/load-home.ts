/** Fetches the code of the home tab, for when it is needed soon. */
export const loadHome = (): Promise<unknown> =>
  Promise.all([import('./tabs/tabs.page'), import('../home/home/home.page')]);
