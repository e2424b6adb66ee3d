import { Directive, effect, ElementRef, inject, input } from '@angular/core';

/**
 * Shows what is wrong with one of the UI kit's fields, where no signal form holds it:
 * `<ion-input [fieldError]="text" />`. At each touch the kit makes its own classes anew from those
 * that begin with "ng-".
 */
@Directive({
  selector: '[fieldError]',
  host: {
    '[class.ng-touched]': '!!fieldError()',
    '[class.ng-invalid]': '!!fieldError()',
    '[class.ion-touched]': '!!fieldError()',
    '[class.ion-invalid]': '!!fieldError()',
  },
})
export class FieldError {
  readonly fieldError = input.required<string | undefined>();

  constructor() {
    const { nativeElement } = inject<ElementRef<{ errorText?: string }>>(ElementRef);
    effect(() => (nativeElement.errorText = this.fieldError()));
  }
}
