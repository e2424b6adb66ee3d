import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { close } from 'ionicons/icons';
import { Dialog } from '../feedback/modals';
import { TranslatorPipe } from '../texts/translator.pipe';

/**
 * Header and footer for the filter of a list or a report, which opens with `Modals.ask`. Its fields go inside:
 * `<filter-frame (apply)="dialog.close(filter())" (clear)="clear()">…</filter-frame>`
 */
@Component({
  selector: 'filter-frame',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    TranslatorPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button [attr.aria-label]="'common.close' | translator" (click)="dialog.close()">
            <ion-icon slot="icon-only" [icon]="closeIcon" />
          </ion-button>
        </ion-buttons>
        <ion-title>{{ 'filter.title' | translator }}</ion-title>
        <ion-buttons slot="end">
          <ion-button [disabled]="!canClear()" (click)="clear.emit()">
            {{ clearText() | translator }}
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content class="ion-padding"><ng-content /></ion-content>
    <ion-footer class="ion-padding">
      <ion-button expand="block" [disabled]="!canApply()" (click)="apply.emit()">
        {{ applyText() | translator }}
      </ion-button>
    </ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class FilterFrame {
  protected readonly dialog = new Dialog();
  readonly canApply = input(true);
  readonly canClear = input(true);
  readonly applyText = input('filter.apply');
  readonly clearText = input('filter.clear');
  readonly clear = output();
  readonly apply = output();
  readonly closeIcon = close;
}
