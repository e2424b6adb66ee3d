import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { constructOutline } from 'ionicons/icons';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { EmptyState } from '../core/ui/empty-state';
import { PageHeader } from '../core/ui/page-header';

/** Stands in for every page that is yet to come. */
@Component({
  selector: 'page-not-built',
  imports: [EmptyState, IonContent, PageHeader, TranslatorPipe],
  template: `
    <page-header />
    <ion-content>
      <empty-state [message]="'common.not_built' | translator" [icon]="icon" />
    </ion-content>
  `,
})
export class NotBuiltPage {
  readonly icon = constructOutline;
}

export const NotBuiltPageModule: Routes = [{ path: '', component: NotBuiltPage }];
