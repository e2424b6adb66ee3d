import { Component, input, model } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { Loaded } from '../loading/load';
import { Id } from '../models/model';
import { TranslatorPipe } from '../texts/translator.pipe';
import { Faulty } from './faulty';
import { LoadFailed } from '../loading/load-failed';

const LONGEST_NAME = 45;

/**
 * A choice from a list that came from the server. Where that could not be loaded, it offers to try again:
 * `<choice-field label="filter.batch" [list]="batches" [options]="batches.value()" [(value)]="batch" />`
 */
@Component({
  selector: 'choice-field',
  imports: [Faulty, IonSelect, IonSelectOption, LoadFailed, TranslatorPipe],
  template: `
    @if (list()?.error()) {
      <load-failed (retry)="list()?.reload()" />
    } @else {
      <ion-select
        labelPlacement="stacked"
        interface="popover"
        [interfaceOptions]="{ size: 'cover' }"
        [label]="label() | translator"
        [placeholder]="'filter.select' | translator"
        [disabled]="!!list() && !list()?.value()"
        [value]="value()"
        [faulty]="!!error()"
        [errorText]="error() ? (error()! | translator) : undefined"
        (ionChange)="value.set($event.detail.value)"
      >
        @for (option of options(); track option.id) {
          <ion-select-option [value]="option.id">{{ shorten(option.name) }}</ion-select-option>
        }
      </ion-select>
    }
  `,
  styles: `
    ion-select::part(text) {
      white-space: normal;
    }
  `,
})
export class ChoiceField {
  /** Key of its name. */
  readonly label = input.required<string>();
  readonly options = input<{ id: Id; name: string }[]>();
  readonly value = model<Id>();
  /** Key of what is wrong with the choice. */
  readonly error = input<string>();
  /** Where the options come from. */
  readonly list = input<Loaded<unknown>>();

  readonly shorten = (name: string) =>
    name.length > LONGEST_NAME ? `${name.slice(0, LONGEST_NAME)}…` : name;
}
