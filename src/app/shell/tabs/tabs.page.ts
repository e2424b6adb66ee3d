import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IonTabs } from '@ionic/angular/ion-tabs';

const notBuilt = () => import('../not-built.page').then((m) => m.NotBuiltPageModule);

@Component({ selector: 'page-tabs', imports: [IonTabs], template: '<ion-tabs />' })
export class TabsPage {}

export const TabsPageModule: Routes = [
  {
    path: '',
    component: TabsPage,
    children: [
      {
        path: 'home',
        loadChildren: () => import('../../home/home/home.page').then((m) => m.HomePageModule),
      },
      { path: 'messages', loadChildren: notBuilt },
      { path: 'my-class', loadChildren: notBuilt },
      { path: 'student-class', loadChildren: notBuilt },
      { path: 'learn', loadChildren: notBuilt },
      {
        path: 'events',
        loadChildren: () => import('../../news/events/events.page').then((m) => m.EventsPageModule),
      },
      {
        path: 'account',
        loadChildren: () =>
          import('../../home/account/account.page').then((m) => m.AccountPageModule),
      },
      {
        path: 'lumora',
        loadChildren: () =>
          import('../lumora/lumora.page').then((m) => m.LumoraSolutionsPageModule),
      },
      { path: '', redirectTo: '/tabs/home', pathMatch: 'full' },
    ],
  },
];
