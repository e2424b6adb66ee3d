import { Component, input } from '@angular/core';
import { CustomDateFormatPipe } from '../core/dates/date-pipes';
import { ServerMarkup } from '../core/ui/server-markup';
import { UserPicture } from '../core/ui/user-picture';
import { CommentRecord } from './comments.service';

/** A comment or a reply. Buttons inside the element show in a row below the text. */
@Component({
  selector: 'comment-text',
  imports: [CustomDateFormatPipe, ServerMarkup, UserPicture],
  template: `
    <user-picture [name]="comment().user" />
    <p>
      <b>{{ comment().user }}</b>
      <time>{{ comment().created_at | customDateFormat: 'Do MMM YYYY hh:mma' }}</time>
    </p>
    <server-markup [markup]="comment().body" findLinks />
    <footer><ng-content /></footer>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      column-gap: 12px;
      padding: var(--space-m) 0 var(--space-s);
      border-block-end: 1px solid var(--line);
    }
    user-picture {
      grid-row: span 3;
      --size: 36px;
    }
    p {
      display: flex;
      flex-wrap: wrap;
      column-gap: 1.25rem;
      align-items: baseline;
      margin: 0;
      overflow: clip;
    }
    b {
      min-width: 0;
    }
    /* The square before the date is in the gap after the name. If the date wraps, the square is cut off. */
    time {
      margin-inline-start: -1.25rem;
      padding-inline-start: 1.25rem;
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
    time::before {
      content: '▪';
      display: inline-block;
      width: 1.25rem;
      margin-inline-start: -1.25rem;
      text-align: center;
    }
    /* Aligns the text with its author, even if it has another writing direction. */
    server-markup {
      white-space: pre-line;
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
    footer {
      display: flex;
      align-items: center;
      gap: var(--space-m);
    }
  `,
})
export class CommentText {
  readonly comment = input.required<CommentRecord>();
}
