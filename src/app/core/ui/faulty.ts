import { Directive, input } from '@angular/core';

/**
 * Marks a field of the UI kit as invalid and shows its `errorText`:
 * `<ion-input [faulty]="isWrong()" [errorText]="…" />`. Fields of a signal form or a `PlainForm` don't need it.
 */
@Directive({
  selector: '[faulty]',
  host: {
    '[class.ion-invalid]': 'faulty()',
    '[class.ion-touched]': 'faulty()',
    // When the user types, the UI kit sets the classes above again, from these two.
    '[class.ng-invalid]': 'faulty()',
    '[class.ng-touched]': 'faulty()',
  },
})
export class Faulty {
  readonly faulty = input.required<boolean>();
}
