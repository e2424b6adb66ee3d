import { Component, input } from '@angular/core';

/** Says that there is nothing here; the picture is optional. */
@Component({
  selector: 'empty-state',
  template: '<h2>{{ message() }}</h2>',
  styles: `
    :host {
      display: grid;
      place-content: center;
      min-height: 500px;
      padding: var(--space-l);
      text-align: center;
      color: var(--text-quiet);
    }
  `,
})
export class EmptyState {
  readonly message = input('Empty');
}
