import {
  Component,
  computed,
  CUSTOM_ELEMENTS_SCHEMA,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { IonButton } from '@ionic/angular/ion-button';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { IonIcon } from '@ionic/angular/ion-icon';
import 'cally';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { dayjs, dayText } from '../dates/dates';
import { today } from '../dates/today';
import { Dialog } from '../feedback/modals';
import { Language } from '../texts/language';
import { TranslatorPipe } from '../texts/translator.pipe';
import type { DateQuestion } from './date-question';

/** How long the calendar shows the chosen day before it closes, in milliseconds. */
const CLOSING_DELAY = 300;

/** The dialog of `DatePicker`, with a calendar, a clock or both. */
@Component({
  selector: 'date-sheet',
  host: { 'quick-taps': '' },
  imports: [IonButton, IonDatetime, IonIcon, NgTemplateOutlet, TranslatorPipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  templateUrl: './date-sheet.html',
  styleUrl: './date-sheet.css',
})
export class DateSheet {
  readonly dialog = new Dialog<string>();
  private readonly language = inject(Language).currentLangLocale;

  readonly question = input.required<DateQuestion>();
  readonly kind = computed(() => this.question().kind ?? 'date');
  readonly confirm = computed(
    () => this.question().confirm ?? (this.kind() === 'date' ? undefined : 'button.ok'),
  );

  private readonly preset = computed(() =>
    presetOf(this.question(), dayjs().format('YYYY-MM-DDTHH:mm')),
  );
  /** A day, or the first and last day of a range. */
  readonly days = linkedSignal(() => this.preset().days);
  readonly time = linkedSignal(() => this.preset().time);
  /** The first day of a range, until the user has chosen its last day. */
  readonly firstDay = signal('');
  readonly limits = computed(() => limitsOf(this.question(), this.firstDay()));
  readonly answer = computed(() => answerOf(this.question(), this.days(), this.time()));
  readonly complete = computed(() => !this.firstDay() && !!this.days());

  /** A limit with a date applies only on that day, so the clock needs the day too. */
  readonly clock = computed(() => {
    const { earliest, latest } = this.question();
    const onDay = (time?: string) =>
      time && (this.kind() === 'time' ? `${this.days()}T${time}` : time);
    return { value: `${this.days()}T${this.time()}`, min: onDay(earliest), max: onDay(latest) };
  });

  readonly today = computed(() => dayText(today()));
  readonly locale = computed(() => `${this.language()}-u-nu-latn`);
  /** In Arabic, the week starts on Sunday. In all other languages, it starts on Monday. */
  readonly weekStart = computed(() => (this.language() === 'ar' ? 7 : 1));
  readonly chevronBack = chevronBack;
  readonly chevronForward = chevronForward;
  private closing?: ReturnType<typeof setTimeout>;

  /**
   * If a tap is enough, the calendar closes a moment later. Otherwise a second tap would hit the page below,
   * where a button may send a form. Until then, the user can still tap another day.
   */
  chooseDays(days: string): void {
    this.firstDay.set('');
    this.days.set(days);
    if (this.confirm()) return;
    clearTimeout(this.closing);
    this.closing = setTimeout(() => this.dialog.close(days), CLOSING_DELAY);
  }
}

const DAY = 'YYYY-MM-DD'.length;

/** The day and the time that the picker starts with. A new range starts without a day. */
export function presetOf(question: DateQuestion, now: string): { days: string; time: string } {
  const { kind, value = '' } = question;
  if (kind === 'range') return { days: value, time: '' };
  const [today, clock] = now.split('T');
  if (kind === 'time') return { days: today, time: value || clamp(clock, question) };
  const [days, time = clock] = (value || clamp(now, question)).split('T');
  return { days, time: time.slice(0, 'HH:mm'.length) };
}

/** The first and the last day that the user can choose. The last day of a range can't be before its first day. */
export function limitsOf(question: DateQuestion, firstDay: string): { min: string; max: string } {
  const { earliest = '', latest = '', longest } = question;
  if (!firstDay) return { min: earliest.slice(0, DAY), max: latest.slice(0, DAY) };
  const last = longest === undefined ? latest : dayText(dayjs(firstDay).add(longest, 'days'));
  return { min: firstDay, max: latest && latest < last ? latest : last };
}

export function answerOf(question: DateQuestion, days: string, time: string): string {
  if (question.kind === 'range') return days;
  if (question.kind === 'time') return clamp(time, question);
  return clamp(question.kind === 'date-time' ? `${days}T${time}` : days, question);
}

/** Keeps a value within its limits. Texts in these formats sort by time. A limit may have a day, but no time. */
function clamp(text: string, { earliest = '', latest = '' }: DateQuestion): string {
  if (text.slice(0, earliest.length) < earliest) return earliest + text.slice(earliest.length);
  if (latest && text.slice(0, latest.length) > latest) return latest + text.slice(latest.length);
  return text;
}
