import { Component, computed, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Dialog } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Faulty } from '../../core/ui/faulty';
import { FaultTextPipe } from '../forms/fault-text.pipe';
import { digitsOf, NOT_DIGITS, textFault } from '../forms/fields';

/** Somebody who comes along with a visitor. */
export interface AdditionalVisitor {
  visitor_name: string;
  visitor_contact_no: string;
}

/** Asks who else comes. Closes with the visitor, or with nothing. */
@Component({
  selector: 'page-add-visitor',
  imports: [
    FaultTextPipe,
    Faulty,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonInput,
    IonTitle,
    IonToolbar,
    TranslatorPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>{{ 'add_visitor.add_more_visitor' | translator }}</ion-title>
        <ion-buttons slot="end">
          <ion-button (click)="dialog.close()">{{ 'add_visitor.close' | translator }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content class="ion-padding">
      @for (field of fields; track field.key) {
        @let fault = touched().includes(field.key) ? faults()[field.key] : undefined;
        <ion-input
          class="mandatory"
          labelPlacement="stacked"
          [type]="field.type"
          [faulty]="!!(fault | faultText: field.label)"
          [errorText]="fault | faultText: field.label"
          [label]="field.label | translator"
          [value]="visitor()[field.key]"
          (ionInput)="write(field.key, $event.detail.value ?? '')"
          (ionBlur)="touched.set([...touched(), field.key])"
        />
      }
      <ion-button expand="block" (click)="addvisitor()">
        {{ 'button.proceed' | translator }}
      </ion-button>
    </ion-content>
  `,
})
export class AddVisitorPage {
  readonly dialog = new Dialog<AdditionalVisitor>();
  /** The one to change. */
  readonly visitorDetail = input<AdditionalVisitor>();

  protected readonly fields = [
    { key: 'visitor_name', type: 'text', label: 'add_visitor.name' },
    { key: 'visitor_contact_no', type: 'tel', label: 'add_visitor.mobile_number' },
  ] as const;
  protected readonly visitor = linkedSignal(
    () => this.visitorDetail() ?? { visitor_name: '', visitor_contact_no: '' },
  );
  protected readonly touched = signal<(keyof AdditionalVisitor)[]>([]);
  protected readonly faults = computed(() => {
    const { visitor_name, visitor_contact_no } = this.visitor();
    const number = digitsOf(visitor_contact_no);
    return {
      visitor_name: textFault(visitor_name, {}),
      visitor_contact_no:
        textFault(number, { min: 10, max: 10 }) ?? (/^\d+$/.test(number) ? undefined : NOT_DIGITS),
    };
  });

  protected write(key: keyof AdditionalVisitor, text: string): void {
    this.visitor.update((visitor) => ({ ...visitor, [key]: text }));
  }

  protected addvisitor(): void {
    this.touched.set(['visitor_name', 'visitor_contact_no']);
    const { visitor_name, visitor_contact_no } = this.visitor();
    if (!Object.values(this.faults()).some(Boolean))
      this.dialog.close({ visitor_name, visitor_contact_no: digitsOf(visitor_contact_no) });
  }
}
