import { Directive, input } from '@angular/core';

/**
 * Marks a field of the UI kit as wrong, and shows its `errorText`, where no signal form does:
 * `<ion-input [faulty]="isWrong()" [errorText]="…" />`.
 */
@Directive({
  selector: '[faulty]',
  host: {
    '[class.ion-invalid]': 'faulty()',
    '[class.ion-touched]': 'faulty()',
    // With each letter typed, the kit makes its classes anew from these.
    '[class.ng-invalid]': 'faulty()',
    '[class.ng-touched]': 'faulty()',
  },
})
export class Faulty {
  readonly faulty = input.required<boolean>();
}
