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
 * A choice from a list that came from the server. Where that could not be loaded, it offers to try
 * again: `<choice-field label="filter.batch" [list]="batches" [(value)]="batch" />`. Options that are
 * made from the list, or need none, come in by `[options]`. Label and messages are texts, or keys.
 * As a `pill`, for bars and cards, it has its label for screen readers alone.
 * The class `mandatory` adds a star, `certain` tints it.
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
  /** Where the options come from. */
  readonly list = input<Loaded<unknown>>();
  readonly options = input<readonly Option[]>();
  readonly value = model<Id>();
  readonly disabled = input(false);
  readonly pill = input(false, { transform: booleanAttribute });
  readonly placeholder = input('filter.select');
  /** An alert asks for "OK" behind the choice. */
  readonly interface = input<'popover' | 'alert' | 'action-sheet'>('popover');
  /** Offers to choose none, by this name. */
  readonly noChoice = input<string>();
  /** Said of a list without entries. */
  readonly emptyText = input('');
  /** What is wrong with the choice. */
  readonly errorText = model<string>();
  /** The user has seen the options, and chosen or not. */
  readonly touch = output();

  protected readonly shown = computed(
    () => this.options() ?? (this.list()?.value() as readonly Option[] | undefined),
  );
  /** One reply may have a number where another has its digits. */
  protected readonly isSame = (one?: Id, other?: Id) => String(one ?? '') === String(other ?? '');
}
