import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { EmptyState } from '../core/ui/empty-state';

/** Stands in for every page that is yet to come. */
@Component({
  selector: 'page-not-built',
  imports: [
    EmptyState,
    IonBackButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    TranslatorPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><ion-back-button defaultHref="/tabs/home" /></ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content><empty-state [message]="'common.not_built' | translator" /></ion-content>
  `,
})
export class NotBuiltPage {}

export const NotBuiltPageModule: Routes = [{ path: '', component: NotBuiltPage }];
