import { Component, input } from '@angular/core';

/**
 * Looks like a field, for a value that the user doesn't type, such as a photo. The content is the value,
 * and the button for it has `slot="end"`:
 * `<value-box label="Photo">photo.jpg <ion-button slot="end">…</ion-button></value-box>`
 */
@Component({
  selector: 'value-box',
  template: `
    <div class="box" [class.invalid]="!!error()">
      <div class="text">
        <span class="label">{{ label() }}</span>
        <ng-content />
      </div>
      <ng-content select="[slot=end]" />
    </div>
    @if (error()) {
      <p>{{ error() }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-block: var(--space-m);
    }
    .box {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: end;
      gap: 0 var(--space-s);
      min-height: 3.75rem;
      padding-inline: var(--space-m) var(--space-s);
      border-radius: var(--radius);
      line-height: 1.35;
      background: var(--surface);
      box-shadow: inset 0 0 0 1px var(--field-line);
    }
    .invalid {
      box-shadow: inset 0 0 0 2px var(--ion-color-danger);
    }
    .text {
      flex: 1 1 7rem;
      display: grid;
      min-width: 0;
      padding-block: var(--space-s);
      overflow-wrap: anywhere;
    }
    .label {
      font-size: var(--text-s);
    }
    :host-context(.mandatory) .label::after {
      content: '\\a0*';
      color: var(--ion-color-danger);
    }
    p {
      margin: 5px var(--space-m) 0;
      font-size: var(--text-s);
      color: var(--ion-color-danger);
    }
  `,
})
export class ValueBox {
  readonly label = input('');
  readonly error = input<string>();
}
