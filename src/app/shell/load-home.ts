/** Loads the code of the home tab before the tab opens. */
export const loadHome = (): Promise<unknown> =>
  Promise.all([import('./tabs/tabs.page'), import('../home/home/home.page')]);
