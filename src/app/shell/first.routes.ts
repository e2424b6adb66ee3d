import { Routes } from '@angular/router';

/** Where the app opens on most days. The table of all other addresses comes with the first one of them. */
export const firstRoutes: Routes = [
  { path: 'tabs', loadChildren: () => import('./tabs/tabs.page').then((m) => m.TabsPageModule) },
  {
    path: 'tutorial',
    loadChildren: () => import('./tutorial/tutorial.page').then((m) => m.TutorialPageModule),
  },
  { path: '', loadChildren: () => import('./app.routes').then((m) => m.routes) },
];
