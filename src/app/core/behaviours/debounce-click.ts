import { DestroyRef, Directive, inject, input, numberAttribute, output } from '@angular/core';

/** Makes one action of a burst of taps: `<ion-button appDebounceClick (debounceClick)="save()">`. */
@Directive({ selector: '[appDebounceClick]', host: { '(click)': 'hold($event)' } })
export class DebounceClick {
  readonly debounceTime = input(300, { transform: numberAttribute });
  readonly debounceClick = output<Event>();
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  hold(click: Event): void {
    click.preventDefault();
    click.stopPropagation();
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.debounceClick.emit(click), this.debounceTime());
  }
}
