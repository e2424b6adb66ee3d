import { Component, input, model, output } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { Loaded } from '../../core/loading/load';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Faulty } from '../../core/ui/faulty';
import { FailedField } from '../forms/failed-field';

/** Chooses from a list of the server: somebody's batch, his parent. Without the list, it offers to try again. */
@Component({
  selector: 'list-field',
  imports: [FailedField, Faulty, IonSelect, IonSelectOption, TranslatorPipe],
  template: `
    @if (list().error()) {
      <failed-field [label]="label()" (retry)="list().reload()" />
    } @else {
      <ion-select
        class="mandatory"
        labelPlacement="stacked"
        interface="popover"
        [class.certain]="certain()"
        [faulty]="!!error()"
        [errorText]="error()"
        [helperText]="list().value()?.length === 0 ? emptyText() : undefined"
        [interfaceOptions]="{ size: 'cover', header: label() }"
        [placeholder]="'add_visitor.select' | translator"
        [disabled]="disabled() || !list().value()?.length"
        [value]="value()"
        (ionChange)="value.set($event.detail.value)"
        (ionBlur)="touch.emit()"
      >
        <span slot="label">{{ label() }}</span>
        @for (entry of list().value(); track entry.id) {
          <ion-select-option [value]="'' + entry.id">{{ entry.fullName }}</ion-select-option>
        }
      </ion-select>
    }
  `,
  styles: `
    .certain {
      --background: var(--tint);
    }
  `,
})
export class ListField {
  readonly value = model<string | null>(null);
  readonly list = input.required<Loaded<{ id: Id; fullName: string }[]>>();
  readonly label = input('');
  readonly disabled = input(false);
  /** It belongs to a person who was picked. */
  readonly certain = input(false);
  readonly error = input<string>();
  /** Said of a list without entries. */
  readonly emptyText = input<string>();
  readonly touch = output();
}
