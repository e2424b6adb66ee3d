import { Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { callOutline, globeOutline, locationOutline, mailOutline } from 'ionicons/icons';
import { Outside } from '../platform/outside';
import { TranslatorPipe } from '../texts/translator.pipe';
import { Tutorial } from './tutorial';

/** Where a school is and how to reach it, as far as it says so: `<school-contact [school]="details.schoolDetails" />`. */
@Component({
  selector: 'school-contact',
  imports: [IonIcon, IonItem, IonLabel, IonList, TranslatorPipe],
  template: `
    <ion-list [inset]="true">
      @if (school().schoolAddress; as address) {
        <ion-item>
          <ion-icon slot="start" aria-hidden="true" [icon]="icons.locationOutline" />
          <ion-label>
            <p>{{ 'my_institution.address' | translator }}</p>
            <!-- The framework cleans it; what cleans whole pages is too much for the landing page. -->
            <div dir="auto" [innerHTML]="address"></div>
          </ion-label>
        </ion-item>
      }
      @if (school().schoolContactNo; as number) {
        <ion-item button detail="false" (click)="outside.call(number)">
          <ion-icon slot="start" aria-hidden="true" [icon]="icons.callOutline" />
          <ion-label>
            <p>{{ 'my_institution.contact' | translator }}</p>
            <bdi>{{ number }}</bdi>
          </ion-label>
        </ion-item>
      }
      @if (school().schoolEmail; as address) {
        <ion-item button detail="false" (click)="outside.mail(address)">
          <ion-icon slot="start" aria-hidden="true" [icon]="icons.mailOutline" />
          <ion-label>
            <p>{{ 'my_institution.email' | translator }}</p>
            <bdi>{{ address }}</bdi>
          </ion-label>
        </ion-item>
      }
      @if (school().schoolWebsite; as address) {
        <ion-item button detail="false" (click)="outside.openInApp(address)">
          <ion-icon slot="start" aria-hidden="true" [icon]="icons.globeOutline" />
          <ion-label>
            <p>{{ 'my_institution.website' | translator }}</p>
            <bdi>{{ address }}</bdi>
          </ion-label>
        </ion-item>
      }
    </ion-list>
  `,
  // An address in another language stays below its label.
  styles: `
    div {
      /* Links in it do nothing. */
      pointer-events: none;
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
  `,
})
export class SchoolContact {
  readonly school = input.required<Partial<Tutorial['schoolDetails']>>();
  readonly outside = inject(Outside);
  readonly icons = { callOutline, globeOutline, locationOutline, mailOutline };
}
