import { Component, inject, resource } from '@angular/core';
import { Routes } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { IonTabs } from '@ionic/angular/ion-tabs';
import { addIcons } from 'ionicons';
import { book, calendar, chatbox, home, people } from 'ionicons/icons';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { UserService } from '../../core/user/user.service';

const notBuilt = () => import('../not-built.page').then((m) => m.NotBuiltPageModule);

addIcons({ book, calendar, chatbox, home, people });

@Component({
  selector: 'page-tabs',
  imports: [IonIcon, IonLabel, IonTabBar, IonTabButton, IonTabs, TranslatorPipe],
  template: `
    <ion-tabs>
      <ion-tab-bar slot="bottom" id="myTabBar">
        <ion-tab-button tab="home">
          <ion-icon name="home" />
          <ion-label>{{ 'tabs.home' | translator }}</ion-label>
        </ion-tab-button>
        <ion-tab-button tab="messages">
          <ion-icon name="chatbox" />
          <ion-label>{{ 'tabs.messages' | translator }}</ion-label>
        </ion-tab-button>
        <ion-tab-button [tab]="role.value() === 'employee' ? 'my-class' : 'student-class'">
          <ion-icon name="book" />
          <ion-label>{{ 'tabs.my_class' | translator }}</ion-label>
        </ion-tab-button>
        <ion-tab-button tab="events">
          <ion-icon name="calendar" />
          <ion-label>{{ 'tabs.events' | translator }}</ion-label>
        </ion-tab-button>
        <ion-tab-button tab="account">
          <ion-icon name="people" />
          <ion-label>{{ 'tabs.me' | translator }}</ion-label>
        </ion-tab-button>
      </ion-tab-bar>
    </ion-tabs>
  `,
})
export class TabsPage {
  readonly role = resource({ loader: inject(UserService).getRole });
}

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
