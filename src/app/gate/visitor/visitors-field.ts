import { Component, inject, model } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { add, close } from 'ionicons/icons';
import { Modals } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ValueBox } from '../forms/value-box';
import { AdditionalVisitor, AddVisitorPage } from './add-visitor.page';

/** Who else comes with a visitor. */
@Component({
  selector: 'visitors-field',
  imports: [IonButton, IonIcon, TranslatorPipe, ValueBox],
  template: `
    @for (visitor of visitors(); track $index) {
      <value-box [label]="'user_visit.visitor' | translator: { value: $index + 1 }">
        <button type="button" (click)="addMoreVisitor(visitor, $index)">
          {{ visitor.visitor_name }} <bdi>{{ visitor.visitor_contact_no }}</bdi>
        </button>
        <ion-button
          slot="end"
          fill="clear"
          [attr.aria-label]="'user_visit.remove' | translator"
          (click)="removeAddedVisitor($index)"
        >
          <ion-icon slot="icon-only" [icon]="icons.close" />
        </ion-button>
      </value-box>
    }
    <ion-button fill="clear" (click)="addMoreVisitor()">
      {{ 'user_visit.add_more' | translator }}
      <ion-icon slot="end" [icon]="icons.add" aria-hidden="true" />
    </ion-button>
  `,
  styles: `
    :host {
      display: grid;
    }
    :host > ion-button {
      justify-self: end;
    }
    button {
      text-align: start;
    }
    bdi {
      color: var(--text-quiet);
    }
  `,
})
export class VisitorsField {
  private readonly modals = inject(Modals);
  /** Nothing until the first one is added. */
  readonly visitors = model<AdditionalVisitor[] | null>(null);
  protected readonly icons = { add, close };

  protected async addMoreVisitor(visitorDetail?: AdditionalVisitor, index?: number): Promise<void> {
    const visitor = await this.modals.ask(AddVisitorPage, { visitorDetail });
    if (!visitor) return;
    this.visitors.update((visitors) =>
      visitorDetail
        ? visitors!.map((other, place) => (place === index ? visitor : other))
        : [...(visitors ?? []), visitor],
    );
  }

  protected removeAddedVisitor(index: number): void {
    this.visitors.update((visitors) => visitors!.filter((_, place) => place !== index));
  }
}
