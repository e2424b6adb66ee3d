import { Component, input, model, output } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { OwnField, ownField } from '../../core/ui/plain-form';

/** A group of check boxes. The value contains the texts of the ticked ones, in the order of the options. */
@Component({
  selector: 'checks-field',
  imports: [IonCheckbox],
  providers: [ownField(() => ChecksField)],
  template: `
    <fieldset>
      <legend>{{ label() }}</legend>
      @for (option of options(); track $index) {
        <ion-checkbox
          labelPlacement="end"
          [checked]="value().includes(option)"
          (ionChange)="tick(option, $event.detail.checked)"
        >
          {{ option }}
        </ion-checkbox>
      }
    </fieldset>
    @if (errorText()) {
      <p class="error">{{ errorText() }}</p>
    }
  `,
  styleUrl: './error.css',
  styles: `
    fieldset {
      margin: 0;
      padding: 0;
      border: 0;
    }
    legend {
      padding: 0;
      font-size: var(--text-s);
    }
    :host(.mandatory) legend::after {
      content: '\\a0*';
      color: var(--ion-color-danger);
    }
  `,
})
export class ChecksField implements OwnField<string[]> {
  readonly value = model<string[]>([]);
  readonly label = input('');
  readonly options = input.required<string[]>();
  readonly errorText = model<string>();
  readonly touch = output();

  protected tick(option: string, checked: boolean): void {
    const ticked = this.value();
    this.value.set(
      this.options().filter((other) => (other === option ? checked : ticked.includes(other))),
    );
    this.touch.emit();
  }
}
