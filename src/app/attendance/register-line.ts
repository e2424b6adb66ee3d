import { Component, input } from '@angular/core';
import { Batch } from '../core/school/batch';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/**
 * Shows the class and the subject of a list in a toolbar. The content comes after them:
 * `<ion-toolbar><register-line [batch]="batch"><day-stepper … /></register-line></ion-toolbar>`
 */
@Component({
  selector: 'register-line',
  imports: [TranslatorPipe],
  host: { class: 'bar-line' },
  template: `
    <p>
      <span
        >{{ 'attendance.batch' | translator }} <b>{{ batch().fullName || batch().name }}</b></span
      >
      @if (subject()) {
        <span
          >{{ 'attendance.subject' | translator }} <b>{{ subject() }}</b></span
        >
      }
    </p>
    <ng-content />
  `,
  styles: `
    span {
      display: block;
    }
  `,
})
export class RegisterLine {
  readonly batch = input.required<Batch>();
  readonly subject = input<string>();
}
