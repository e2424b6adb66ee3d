import { Component, computed, ElementRef, output, signal, viewChild } from '@angular/core';
import { TranslatorPipe } from '../core/texts/translator.pipe';

const LENGTH = 4;

/**
 * A field for a code of four digits: `<code-boxes (complete)="verify()" />`, then `boxes().code()`.
 * It shows one box for each digit, but is a single `<input>`. So phones can fill it in, screen readers can
 * read it, and the digits are always in the right order.
 */
@Component({
  selector: 'code-boxes',
  imports: [TranslatorPipe],
  template: `
    @for (box of boxes; track box) {
      <span aria-hidden="true" [class.next]="box === next()">{{ code()[box] }}</span>
    }
    <input
      #field
      inputmode="numeric"
      autocomplete="one-time-code"
      [attr.aria-label]="'otp.enter_your_otp' | translator"
      (input)="readDigits(field.value)"
      (focus)="placeCursor()"
      (click)="placeCursor()"
    />
  `,
  host: { dir: 'ltr' },
  styles: `
    :host {
      position: relative;
      display: flex;
      justify-content: center;
      gap: var(--space-s);
      margin-block: var(--space-m);
    }
    span {
      flex: 0 1 3.5rem;
      border: 1px solid var(--field-line);
      border-radius: var(--radius);
      background: var(--surface);
      font-size: var(--text-xl);
      line-height: 3.5rem;
      height: 3.5rem;
      text-align: center;
    }
    :host(:focus-within) .next {
      border-color: var(--ion-color-primary);
      box-shadow: inset 0 0 0 1px var(--ion-color-primary);
    }
    input {
      position: absolute;
      inset: 0;
      width: 100%;
      border: 0;
      outline: 0;
      background: none;
      color: transparent;
      caret-color: transparent;
      /* With a smaller font, iPhones zoom into the field. */
      font-size: 16px;
    }
    input::selection {
      background: none;
    }
  `,
})
export class CodeBoxes {
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  readonly code = signal('');
  readonly typed = output();
  readonly complete = output();

  readonly boxes = Array.from({ length: LENGTH }, (_, box) => box);
  /** The box of the next digit. After the last digit, this is the first box again. */
  readonly next = computed(() => this.code().length % LENGTH);

  readDigits(typed: string): void {
    this.show(typed.replace(/\P{Nd}/gu, '').slice(0, LENGTH));
    this.placeCursor();
    this.typed.emit();
    if (this.code().length === LENGTH) this.complete.emit();
  }

  show(code: string): void {
    this.code.set(code);
    this.field().nativeElement.value = code;
  }

  /** Empties the boxes, so that the user can type another code. */
  clear(): void {
    this.show('');
    this.focus();
  }

  focus(): void {
    this.field().nativeElement.focus();
  }

  /** Puts the cursor after the last digit. Selects a complete code, so that the next digit replaces it. */
  placeCursor(): void {
    const { length } = this.code();
    this.field().nativeElement.setSelectionRange(length === LENGTH ? 0 : length, length);
  }
}
