/*
 * Offers the loaded groups in a select and passes the chosen id to the parent through `value`. The
 * parent owns the request: this field only reads its state, and calls `reload()` when the user
 * retries after an error. Without any groups, the select is disabled.
 */
import { Component, input, model, output } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { Loaded } from '../../core/http/load';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Faulty } from '../../core/ui/faulty';
import { FailedField } from '../forms/failed-field';
import { GateBatchData } from './people';

/** The batch or department of a person. Where they can't be had, it says so and offers to try again. */
@Component({
  selector: 'group-field',
  imports: [FailedField, Faulty, IonSelect, IonSelectOption, TranslatorPipe],
  template: `
    @if (groups().error()) {
      <failed-field [label]="label()" (retry)="groups().reload()" />
    } @else {
      <ion-select
        class="mandatory"
        labelPlacement="stacked"
        interface="popover"
        [class.certain]="certain()"
        [faulty]="!!error()"
        [errorText]="error()"
        [interfaceOptions]="{ size: 'cover', header: label() }"
        [placeholder]="'add_visitor.select' | translator"
        [disabled]="disabled() || !groups().value()?.length"
        [value]="value()"
        (ionChange)="value.set($event.detail.value)"
        (ionBlur)="touch.emit()"
      >
        <span slot="label">{{ label() }}</span>
        @for (group of groups().value(); track group.id) {
          <ion-select-option [value]="'' + group.id">{{ group.fullName }}</ion-select-option>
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
export class GroupField {
  /**
   * The id as a string, or null for no choice. The options turn their ids into strings, so a
   * numeric id from the parent would not match: 7 is not '7'.
   */
  readonly value = model<string | null>(null);
  readonly groups = input.required<Loaded<GateBatchData[]>>();
  readonly label = input('');
  /**
   * False is not enough to enable the select: it also needs at least one group.
   */
  readonly disabled = input(false);
  /** It belongs to a person who was picked. */
  readonly certain = input(false);
  /**
   * An empty text counts as no error.
   */
  readonly error = input<string>();
  /**
   * Emits whenever the select loses focus, even if the value is unchanged.
   */
  readonly touch = output();
}
