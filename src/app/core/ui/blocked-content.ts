import { Component, input } from '@angular/core';
import { isSet } from '../http/reply';
import { TranslatorPipe } from '../texts/translator.pipe';

/**
 * Greys what the school has closed until its fees are paid (`blocked` in a reply), says so above it,
 * and keeps fingers, keyboard and screen readers out; the page still scrolls. What stays open gets
 * the attribute `open`, and stands first.
 * `<blocked-content [blocked]="exam.blocked"><h2 open>{{ exam.name }}</h2> … </blocked-content>`
 */
@Component({
  selector: 'blocked-content',
  imports: [TranslatorPipe],
  template: `
    @if (blocked()) {
      <p role="status">{{ 'common.restricted' | translator }}</p>
    }
    <ng-content select="[open]" />
    <div [attr.inert]="blocked() ? '' : null"><ng-content /></div>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: var(--space-m);
      font-weight: 650;
      text-align: center;
      text-wrap: balance;
      color: var(--ion-color-danger);
    }
    /* What sticks to the screen's edge in there does so from the top on. */
    div:not([inert]) {
      display: contents;
    }
    [inert] {
      opacity: 0.5;
    }
  `,
})
export class BlockedContent {
  readonly blocked = input(false, { transform: isSet });
}
