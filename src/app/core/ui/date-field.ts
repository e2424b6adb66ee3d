/*
 * Shows a date value as a button and lets the user change it in the dialog of `DatePicker`. The
 * value stays a string: `shown` derives the button's text from it, and a click runs `choose`,
 * which hands the value and its limits to the picker and stores the answer. With or without an
 * answer, `touch` then reports the visit.
 */
import {
  Component,
  computed,
  ElementRef,
  inject,
  input,
  model,
  output,
  viewChild,
} from '@angular/core';
import { FormValueControl } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { calendarOutline, timeOutline } from 'ionicons/icons';
import { dayjs } from '../dates/dates';
import { Language } from '../texts/language';
import { TranslatorPipe } from '../texts/translator.pipe';
import { DatePicker } from './date-picker';
import type { DateKind, DateQuestion } from './date-question';
import { OwnField, ownField } from './plain-form';

const PATTERNS: Record<DateKind, string> = {
  date: 'DD MMM YYYY',
  time: 'hh:mm A',
  'date-time': 'DD/MM/YYYY hh:mm A',
  range: 'DD MMM YYYY',
};

/**
 * A field for a day, a time, both, or a range of days. `DateKind` explains the values.
 * `<date-field [label]="'leave.from' | translator" [formField]="fields.from" [latest]="today" />`
 *
 * Without a label, the field is small, for toolbars and cards:
 * `<date-field [(value)]="day" [text]="day() | customDateFormat: 'DD MMM'" />`
 */
@Component({
  selector: 'date-field',
  imports: [IonIcon, TranslatorPipe],
  providers: [ownField(() => DateField)],
  host: { '[class.pill]': '!label()' },
  template: `
    <button
      #button
      type="button"
      aria-haspopup="dialog"
      [disabled]="disabled()"
      [attr.aria-label]="label() ? null : ('calendar.date' | translator) + ': ' + shown()"
      (click)="choose()"
    >
      @if (label()) {
        <span class="label">{{ label() }}</span>
      }
      @if (shown()) {
        <span class="value">{{ shown() }}</span>
      } @else {
        <span class="placeholder">{{ placeholder() }}</span>
      }
      <ion-icon aria-hidden="true" [icon]="kind() === 'time' ? timeOutline : calendarOutline" />
    </button>
    @if (errorText()) {
      <p>{{ errorText() }}</p>
    }
  `,
  styleUrl: './date-field.css',
})
export class DateField implements FormValueControl<string>, OwnField<string> {
  readonly value = model('');
  readonly kind = input<DateKind>('date');
  readonly label = input('');
  readonly placeholder = input('');
  /** This text shows instead of the value. */
  readonly text = input<string>();
  readonly earliest = input<string>();
  readonly latest = input<string>();
  /** Shows when the field is touched and invalid, like in the UI kit's fields. */
  readonly errorText = model<string>();
  /** More options for the picker. */
  readonly question = input<DateQuestion>();
  readonly disabled = input(false);
  readonly required = input(false);
  readonly touch = output();

  private readonly dates = inject(DatePicker);
  private readonly language = inject(Language).currentLangLocale;
  private readonly button = viewChild.required<ElementRef<HTMLButtonElement>>('button');
  readonly calendarOutline = calendarOutline;
  readonly timeOutline = timeOutline;

  /**
   * An empty `text` also replaces the value, as `??` skips only null and undefined. The
   * placeholder shows then.
   */
  readonly shown = computed(() => this.text() ?? this.formattedValue());
  private readonly formattedValue = computed(() => {
    // The result isn't used. Reading the signal makes the text be formatted again when the
    // language changes, even if the value stays the same.
    this.language();
    // Splitting an empty value would give one empty moment, and so an invalid date instead of the
    // placeholder.
    const moments = this.value() ? this.value().split('/') : [];
    // A range has two moments: "2026-12-01/2026-12-05" becomes "01 Dec 2026 - 05 Dec 2026". A time
    // needs some day to be parsed, which its pattern leaves out.
    return moments
      .map((moment) =>
        dayjs(this.kind() === 'time' ? `2000-01-01T${moment}` : moment).format(
          PATTERNS[this.kind()],
        ),
      )
      .join(' - ');
  });

  async choose(): Promise<void> {
    const button = this.button().nativeElement;
    // The entries of `question` come last, so they override those from the other inputs.
    const answer = await this.dates.pick({
      kind: this.kind(),
      value: this.value(),
      earliest: this.earliest(),
      latest: this.latest(),
      title: this.label(),
      optional: !!this.label() && !this.required(),
      dir: getComputedStyle(button).direction,
      ...this.question(),
    });
    // Only `undefined` keeps the old value. An empty string is stored and clears the field.
    if (answer !== undefined) this.value.set(answer);
    this.touch.emit();
  }

  focus(options?: FocusOptions): void {
    this.button().nativeElement.focus(options);
  }
}
