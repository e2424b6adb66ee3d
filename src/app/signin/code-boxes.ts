import { Component, ElementRef, output, signal, viewChild } from '@angular/core';
import { IonInputOtp } from '@ionic/angular/ion-input-otp';
import { TranslatorPipe } from '../core/texts/translator.pipe';

type Boxes = ElementRef<HTMLIonInputOtpElement>;

/**
 * Takes a code of four digits, typed or filled in by the phone:
 * `<code-boxes (complete)="verify()" />`, then `boxes().code()`.
 */
@Component({
  selector: 'code-boxes',
  imports: [IonInputOtp, TranslatorPipe],
  template: `
    <ion-input-otp
      dir="ltr"
      [length]="4"
      [attr.aria-label]="'otp.enter_your_otp' | translator"
      (ionInput)="code.set($event.detail.value!); typed.emit()"
      (ionComplete)="complete.emit()"
    />
  `,
})
export class CodeBoxes {
  private readonly boxes = viewChild.required<IonInputOtp, Boxes>(IonInputOtp, {
    read: ElementRef,
  });

  readonly code = signal('');
  readonly typed = output();
  readonly complete = output();

  show(code: string): void {
    const boxes = this.boxes().nativeElement;
    this.code.set(code);
    boxes.value = code;
    // Else a digit stays that was typed since the boxes were last drawn.
    boxes.querySelectorAll('input').forEach((box, index) => (box.value = code[index] ?? ''));
  }

  /** Makes room for another code. */
  clear(): void {
    this.show('');
    this.focus();
  }

  focus(): void {
    void this.boxes().nativeElement.setFocus(0);
  }
}
