import { Component, computed, inject, input } from '@angular/core';
import { Texts } from '../core/texts/texts.service';

/** The status of a pass or a visit. Pending and denied ones are highlighted. */
@Component({
  selector: 'status-text',
  template: '{{ text() }}',
  host: {
    '[class.waiting]': "status() === 'pending' || status() === 'return_pending'",
    '[class.denied]': "status() === 'denied'",
  },
  styles: `
    :host {
      overflow-wrap: anywhere;
    }
    :host(.waiting),
    :host(.denied) {
      padding-inline: var(--space-s);
      border-radius: 6px;
      font-weight: 650;
    }
    :host(.waiting) {
      color: var(--on-accent);
      background: var(--accent);
    }
    :host(.denied) {
      color: var(--on-color);
      background: var(--ion-color-danger);
    }
  `,
})
export class StatusText {
  private readonly texts = inject(Texts);
  readonly status = input.required<string>();
  /** Schools can add statuses. A status without a text appears as the server sends it. */
  readonly text = computed(() => this.texts.get(`status.${this.status()}`, null, this.status()));
}
