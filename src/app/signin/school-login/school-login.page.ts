/*
 * Shows the entry page where users without a saved school start. It holds no state and no logic:
 * the template offers the language choice, and a button leads to `/school-search`, where the
 * search itself happens.
 */
import { Component } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { addIcons } from 'ionicons';
import { search } from 'ionicons/icons';
import { LanguageButton } from '../../core/texts/language-button';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageBanner } from '../../core/ui/page-banner';

// Registers the drawing under the name that `<ion-icon name="search">` in the template uses.
// Without it, Ionicons would look for an SVG file of that name among the app's assets.
addIcons({ search });

/** The first page of an app for several schools, while no school is saved. */
@Component({
  selector: 'page-school-login',
  imports: [
    IonButton,
    IonContent,
    IonIcon,
    IonRouterLink,
    LanguageButton,
    PageBanner,
    RouterLink,
    TranslatorPipe,
  ],
  template: `
    <ion-content>
      <page-banner>
        <img src="assets/img/appicon.png" alt="" />
        <h1>{{ 'school_search.lets_connect_to_your_school' | translator }}</h1>
      </page-banner>
      <language-button />
      <ion-button class="ion-padding" expand="block" fill="outline" routerLink="/school-search">
        <ion-icon slot="start" name="search" aria-hidden="true" />
        {{ 'school_search.search' | translator }}
      </ion-button>
    </ion-content>
  `,
})
export class SchoolLoginPage {}

/**
 * The empty path adds nothing to the address at which a parent route mounts these routes.
 */
const SchoolLoginPageModule: Routes = [{ path: '', component: SchoolLoginPage }];

export default SchoolLoginPageModule;
