import { Component, inject, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { add, close } from 'ionicons/icons';
import { Modals } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { OwnField, ownField } from '../../core/ui/plain-form';
import { ValueBox } from '../forms/value-box';
import { AdditionalVisitor, AddVisitorPage } from './add-visitor.page';

/** The people who come with the visitor. */
@Component({
  selector: 'visitors-field',
  imports: [IonButton, IonIcon, TranslatorPipe, ValueBox],
  providers: [ownField(() => VisitorsField)],
  template: `
    @for (visitor of value(); track $index) {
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
    @if (errorText()) {
      <p class="error">{{ errorText() }}</p>
    }
  `,
  styleUrl: '../forms/error.css',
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
export class VisitorsField implements OwnField<AdditionalVisitor[] | null> {
  private readonly modals = inject(Modals);
  /** Null until the user adds a person. */
  readonly value = model<AdditionalVisitor[] | null>(null);
  readonly errorText = model<string>();
  readonly touch = output();
  protected readonly icons = { add, close };

  protected async addMoreVisitor(visitorDetail?: AdditionalVisitor, index?: number): Promise<void> {
    const visitor = await this.modals.ask(AddVisitorPage, { visitorDetail });
    this.touch.emit();
    if (!visitor) return;
    this.value.update((visitors) =>
      visitorDetail
        ? visitors!.map((other, position) => (position === index ? visitor : other))
        : [...(visitors ?? []), visitor],
    );
  }

  protected removeAddedVisitor(index: number): void {
    this.value.update((visitors) => visitors!.filter((_, position) => position !== index));
  }
}
