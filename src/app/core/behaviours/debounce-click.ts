import { DestroyRef, Directive, inject, input, numberAttribute, output } from '@angular/core';

/**
 * Emits one event for several quick taps, 300 ms after the last one. Use it where a second tap would do
 * harm: `<ion-button appDebounceClick (debounceClick)="openExam()">`. To send a form, use `Submission`.
 */
@Directive({ selector: '[appDebounceClick]', host: { '(click)': 'debounce($event)' } })
export class DebounceClick {
  readonly debounceTime = input(300, { transform: numberAttribute });
  readonly debounceClick = output<Event>();
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  debounce(click: Event): void {
    click.preventDefault();
    click.stopPropagation();
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.debounceClick.emit(click), this.debounceTime());
  }
}
