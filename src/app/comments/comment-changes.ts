import { Component, input, linkedSignal, Signal } from '@angular/core';
import { Id } from '../core/models/model';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/**
 * The comments that the user has sent or deleted since the list was loaded. The page shows these changes at
 * once, even if the reload of the list fails. After a reload, only the server's list counts.
 *
 *     readonly changes = new CommentChanges(this.replies.value);
 *
 * Call `sent` and `deleted` when the server has confirmed the change. Show the comments that are left
 * (`changes.remaining(all)`), and `<sent-comments [texts]="changes.sentTexts()" />` above them.
 */
export class CommentChanges {
  private readonly deletedIds = linkedSignal({
    source: () => this.loaded(),
    computation: (): readonly Id[] => [],
  });
  /** Newest first. */
  readonly sentTexts = linkedSignal({
    source: () => this.loaded(),
    computation: (): readonly string[] => [],
  });

  /** `loaded` changes with each load of the comments. */
  constructor(private readonly loaded: Signal<unknown>) {}

  sent(text: string): void {
    this.sentTexts.update((texts) => [text, ...texts]);
  }

  deleted(id: Id): void {
    this.deletedIds.update((ids) => [...ids, id]);
  }

  remaining<Comment extends { id: Id }>(comments: readonly Comment[]): Comment[] {
    return comments.filter(({ id }) => !this.deletedIds().includes(id));
  }
}

/** Shows the comments that the server has, but that are not in the loaded list. */
@Component({
  selector: 'sent-comments',
  imports: [TranslatorPipe],
  template: `
    @for (text of texts(); track $index) {
      <p>{{ text }}</p>
      <small role="status">{{ 'comments.sent' | translator }}</small>
    }
  `,
  styles: `
    :host {
      display: block;
      overflow-wrap: anywhere;
    }
    p {
      margin: var(--space-s) 0 0;
      white-space: pre-line;
    }
    small {
      display: block;
      margin-block-end: var(--space-s);
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
  `,
})
export class SentComments {
  readonly texts = input.required<readonly string[]>();
}
