/*
 * Shows the word for a mark and colours it through classes on the host: quiet for present, danger
 * for absent, and the accent for every other type.
 */
import { Component, input } from '@angular/core';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { AttendanceType, wordOf } from './attendance';

/** The mark of a student as a coloured word: `<mark-word [type]="row.type" />` */
@Component({
  selector: 'mark-word',
  imports: [TranslatorPipe],
  host: {
    '[class.present]': 'type() === PRESENT',
    '[class.absent]': 'type() === ABSENT',
  },
  template: '{{ wordOf(type()) | translator }}',
  styles: `
    :host {
      flex: none;
      min-width: 3.45rem;
      padding: 6px 10px;
      border-radius: 10px;
      font-size: var(--text-s);
      font-weight: 700;
      text-align: center;
      color: var(--on-accent);
      background: var(--accent);
    }
    :host(.absent) {
      color: var(--ion-color-danger-contrast);
      background: var(--ion-color-danger);
    }
    :host(.present) {
      font-weight: 400;
      color: var(--text-quiet);
      background: none;
    }
  `,
})
export class MarkWord {
  /**
   * Accepts any string. A type that matches neither class keeps the accent colours of `:host`.
   */
  readonly type = input.required<string>();
  /**
   * These are fields because host bindings and the template can read members of the class, but not
   * imports.
   */
  readonly PRESENT = AttendanceType.PRESENT;
  readonly ABSENT = AttendanceType.ABSENT;
  readonly wordOf = wordOf;
}
