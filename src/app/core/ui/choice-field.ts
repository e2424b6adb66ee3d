import { booleanAttribute, Component, computed, input, model, output } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { Loaded } from '../loading/load';
import { RenewalFailed } from '../loading/renewal-failed';
import { Id } from '../models/model';
import { TranslatorPipe } from '../texts/translator.pipe';
import { Faulty } from './faulty';
import { OwnField, ownField } from './plain-form';

export interface Option {
  id: Id;
  name?: string | null;
}

/**
 * Lets the user choose from a list that comes from the server, as the result of `load()`. If the list has
 * failed to load, the field offers to try again:
 * `<choice-field label="filter.batch" [list]="batches" [(value)]="batch" />`
 *
 * - `[options]` sets other options than the entries of the list. It also works without a list.
 * - `pill` makes the field small, for toolbars and cards. Then only screen readers get the label.
 * - The class `mandatory` adds a star. The class `certain` adds a background colour, for a value that comes
 *   from a chosen person.
 * - The label and the messages are texts or their keys.
 */
@Component({
  selector: 'choice-field',
  imports: [Faulty, IonSelect, IonSelectOption, RenewalFailed, TranslatorPipe],
  providers: [ownField(() => ChoiceField)],
  host: { '[class.pill]': 'pill()' },
  template: `
    @if (list()?.error()) {
      <p>{{ label() | translator }}</p>
      <renewal-failed text="common.load_failed" (retry)="list()?.reload()" />
    } @else {
      <ion-select
        [labelPlacement]="pill() ? 'start' : 'stacked'"
        [attr.aria-label]="pill() ? (label() | translator) : null"
        [interface]="interface()"
        [interfaceOptions]="{ size: 'cover', header: label() | translator }"
        [okText]="'alert.btn_ok' | translator"
        [cancelText]="'alert.btn_cancel' | translator"
        [placeholder]="(list()?.isLoading() ? 'loader.loading' : placeholder()) | translator"
        [disabled]="disabled() || !shown()?.length"
        [compareWith]="isSame"
        [value]="value() ?? null"
        [faulty]="!!errorText()"
        [errorText]="errorText() && (errorText()! | translator)"
        [helperText]="shown()?.length === 0 ? (emptyText() | translator) : undefined"
        (ionChange)="value.set($event.detail.value ?? undefined)"
        (ionDismiss)="touch.emit()"
      >
        @if (!pill()) {
          <span slot="label">{{ label() | translator }}</span>
        }
        @if (shown()?.length && noChoice(); as name) {
          <ion-select-option [value]="null">{{ name | translator }}</ion-select-option>
        }
        @for (option of shown(); track option.id) {
          <ion-select-option [value]="option.id">{{ option.name }}</ion-select-option>
        }
      </ion-select>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    :host(.mandatory) :is(p, [slot='label'])::after {
      content: '\\a0*';
      color: var(--ion-color-danger);
    }
    :host(.certain) ion-select {
      --background: var(--tint);
    }
    :host(.pill) ion-select.md {
      min-height: 40px;
      margin: 0;
      font-weight: 650;
      --background: var(--pill, var(--sunken));
      --border-radius: var(--pill-radius, var(--radius-s));
      --outline: none;
      --padding-start: 12px;
      --padding-end: 12px;
      --padding-top: 6px;
      --padding-bottom: 6px;
    }
    :host(.pill) ion-select::part(text) {
      white-space: var(--pill-text, normal);
    }
  `,
})
export class ChoiceField implements OwnField<Id | undefined> {
  readonly label = input.required<string>();
  /** The result of `load()`. */
  readonly list = input<Loaded<unknown>>();
  readonly options = input<readonly Option[]>();
  readonly value = model<Id>();
  readonly disabled = input(false);
  readonly pill = input(false, { transform: booleanAttribute });
  readonly placeholder = input('filter.select');
  /** With "alert", the user confirms the choice with "OK". */
  readonly interface = input<'popover' | 'alert' | 'action-sheet'>('popover');
  /** Adds an option with this name, which clears the choice. */
  readonly noChoice = input<string>();
  /** Message for an empty list. */
  readonly emptyText = input('');
  /** Says what is wrong with the choice. */
  readonly errorText = model<string>();
  /** Emits when the options close, with or without a choice. */
  readonly touch = output();

  protected readonly shown = computed(
    () => this.options() ?? (this.list()?.value() as readonly Option[] | undefined),
  );
  /** One reply may have an id as a number, another one as a text. */
  protected readonly isSame = (one?: Id, other?: Id) => String(one ?? '') === String(other ?? '');
}
