import { Component, input, linkedSignal, Signal } from '@angular/core';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/**
 * A comment that has been sent, until the others come anew and hold it: nobody writes it again.
 * `readonly sent = sentUntil(this.comments.loaded)`, once it has gone `this.sent.set(text)`, and below
 * the box `<sent-comment [text]="sent()" />`.
 */
@Component({
  selector: 'sent-comment',
  imports: [TranslatorPipe],
  template: `
    @if (text()) {
      <p>{{ text() }}</p>
      <small role="status">{{ 'comments.sent' | translator }}</small>
    }
  `,
  styles: `
    :host {
      display: block;
      overflow-wrap: anywhere;
    }
    p {
      margin: 0;
      white-space: pre-line;
    }
    small {
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
  `,
})
export class SentComment {
  readonly text = input.required<string>();
}

export const sentUntil = (comments: Signal<unknown>) =>
  linkedSignal({ source: comments, computation: () => '' });
