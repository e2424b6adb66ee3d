import { Directive, effect, ElementRef, inject, input, output } from '@angular/core';
import { cleanMark, numberOf } from './marks';
import { Numeric } from './mark-records';

/**
 * A field for marks, in the digits of any keyboard: `<input [markField]="entry.marks" (typed)="…" />`.
 * It tells of each keystroke, so whoever saves or leaves needs not ask what stands there.
 */
@Directive({
  selector: 'input[markField]',
  host: {
    inputmode: 'decimal',
    autocomplete: 'off',
    '(input)': 'take()',
    '(focus)': 'field.select()',
  },
})
export class MarkField {
  readonly markField = input.required<Numeric>();
  /**
   * While this returns true, the field drops what the user types. It keeps the focus until then, so that
   * the keyboard stays open. A function, because a keystroke may come before the page is rendered again.
   */
  readonly locked = input((): boolean => false);
  readonly typed = output<string>();
  readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  constructor() {
    effect(() => this.show());
  }

  /** "1." is on its way to "1.5", and stays as it stands. */
  private show(): void {
    const marks = this.markField();
    if (numberOf(this.field.value) !== numberOf(marks)) this.field.value = String(marks ?? '');
  }

  take(): void {
    if (this.locked()()) {
      this.show();
      // Else the first digit of a mark is lost here, and the second one makes a mark of its own.
      return this.field.blur();
    }
    const text = cleanMark(this.field.value);
    if (text !== this.field.value) this.field.value = text;
    this.typed.emit(text);
  }
}
