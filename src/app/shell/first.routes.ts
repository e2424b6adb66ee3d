import { Routes } from '@angular/router';

/** The most likely first pages. When the app opens any other page, it loads the routes of all other pages. */
export const firstRoutes: Routes = [
  { path: 'tabs', loadChildren: () => import('./tabs/tabs.page') },
  { path: 'tutorial', loadChildren: () => import('./tutorial/tutorial.page') },
  { path: '', loadChildren: () => import('./app.routes') },
];
