import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { close } from 'ionicons/icons';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/** The bars of a modal that narrows a report; its fields stand inside. */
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
  providers: [ModalController],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button [attr.aria-label]="'common.close' | translator" (click)="modals.dismiss()">
            <ion-icon slot="icon-only" [icon]="closeIcon" />
          </ion-button>
        </ion-buttons>
        <ion-title>{{ 'filter.title' | translator }}</ion-title>
        <ion-buttons slot="end">
          <ion-button (click)="clear.emit()">{{ 'filter.clear' | translator }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content class="ion-padding"><ng-content /></ion-content>
    <ion-footer class="ion-padding">
      <ion-button expand="block" [disabled]="!canApply()" (click)="modals.dismiss(result())">
        {{ 'filter.apply' | translator }}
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
  readonly modals = inject(ModalController);
  /** What the modal closes with. */
  readonly result = input.required<unknown>();
  readonly canApply = input(true);
  readonly clear = output();
  readonly closeIcon = close;
}
