import { Directive, effect, ElementRef, inject, input, output } from '@angular/core';
import { cleanMark, numberOf } from './marks';
import { Numeric } from './mark-records';

/**
 * A field for marks, which accepts the digits of all keyboards: `<input [markField]="entry.marks" (typed)="…" />`.
 * It emits after each keystroke, so that the page always has the current text.
 */
@Directive({
  selector: 'input[markField]',
  host: {
    inputmode: 'decimal',
    autocomplete: 'off',
    '(input)': 'take()',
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

  /** Doesn't replace a text of the same value: the user may have typed "1." and go on to "1.5". */
  private show(): void {
    const marks = this.markField();
    if (numberOf(this.field.value) !== numberOf(marks)) this.field.value = String(marks ?? '');
  }

  take(): void {
    if (this.locked()()) {
      this.show();
      // Otherwise the field drops the first digit of a mark, and saves the second one as the whole mark.
      return this.field.blur();
    }
    const text = cleanMark(this.field.value);
    if (text !== this.field.value) this.field.value = text;
    this.typed.emit(text);
  }
}
