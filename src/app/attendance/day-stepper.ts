import { booleanAttribute, Component, computed, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { CustomDateFormatPipe } from '../core/dates/date-pipes';
import { dayjs, dayText } from '../core/dates/dates';
import { today } from '../core/dates/today';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { DateField } from '../core/ui/date-field';

/**
 * Changes the day, up to today, at the end of a line in a toolbar: `<day-stepper [(day)]="day" />`
 * If the page must ask the user first: `<day-stepper [day]="day()" (dayChange)="changeDay($event)" />`
 */
@Component({
  selector: 'day-stepper',
  host: { 'quick-taps': '' },
  imports: [CustomDateFormatPipe, DateField, IonIcon, TranslatorPipe],
  template: `
    <button
      type="button"
      [attr.aria-label]="'calendar.previous_day' | translator"
      (click)="step(-1)"
    >
      <ion-icon [icon]="chevronBack" flipRtl aria-hidden="true" />
    </button>
    <date-field
      #field
      [value]="day()"
      [text]="day() | customDateFormat: 'DD MMM'"
      [latest]="latest()"
      (valueChange)="choose($event, field)"
    />
    <!-- On the last day, the button is invisible but keeps its place, so that the date does not move. -->
    <button
      type="button"
      [class.last]="day() >= latest() || (startsWithoutNext() && !hasChanged())"
      [attr.aria-label]="'calendar.next_day' | translator"
      (click)="step(1)"
    >
      <ion-icon [icon]="chevronForward" flipRtl aria-hidden="true" />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      align-items: center;
    }
    button {
      display: grid;
      place-items: center;
      width: 40px;
      height: var(--touch);
    }
    ion-icon {
      font-size: 22px;
    }
    .last {
      visibility: hidden;
    }
  `,
})
export class DayStepper {
  /** YYYY-MM-DD. */
  readonly day = input.required<string>();
  readonly dayChange = output<string>();
  /** Hides the button for the next day until the user changes the day, even if the day is in the past. */
  readonly startsWithoutNext = input(false, { transform: booleanAttribute });

  protected readonly hasChanged = signal(false);
  readonly latest = computed(() => dayText(today()));
  readonly chevronBack = chevronBack;
  readonly chevronForward = chevronForward;

  step(days: number): void {
    this.changeTo(dayText(dayjs(this.day()).add(days, 'days')));
  }

  choose(day: string, field: DateField): void {
    if (day === this.day()) return;
    // The page decides whether to change the day.
    field.value.set(this.day());
    this.changeTo(day);
  }

  private changeTo(day: string): void {
    this.hasChanged.set(true);
    this.dayChange.emit(day);
  }
}
