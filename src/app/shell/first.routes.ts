import { Routes } from '@angular/router';

/** Where the app opens on most days. The table of all other addresses comes with the first one of them. */
export const firstRoutes: Routes = [
  { path: 'tabs', loadChildren: () => import('./tabs/tabs.page') },
  { path: 'tutorial', loadChildren: () => import('./tutorial/tutorial.page') },
  { path: '', loadChildren: () => import('./app.routes') },
];
