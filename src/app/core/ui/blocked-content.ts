import { Component, input } from '@angular/core';
import { isSet } from '../http/reply';
import { TranslatorPipe } from '../texts/translator.pipe';

/**
 * Disables and greys out content that the school has blocked until the fees are paid (`blocked` in a reply),
 * and says so above it. The page still scrolls. An element with the attribute `open` shows first and stays
 * enabled:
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
    /* Removes this box, which would limit the range of elements inside with position: sticky. */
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
