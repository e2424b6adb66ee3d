import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatorPipe } from '../texts/translator.pipe';
import { EmptyState } from '../ui/empty-state';
import { LoadFailed } from './load-failed';
import { RowSkeletons } from '../ui/row-skeletons';
import { onReachingEnd } from '../lists/more-rows';
import { PagedList } from '../lists/paged-list';

/**
 * The end of a `PagedList`, below its rows. It loads the next page when the user scrolls near it, and shows
 * that the list is loading, has failed or is empty:
 *
 *     @for (student of students.rows(); track student.id) { … }
 *     <list-end [list]="students" emptyMessage="students.none" />
 */
@Component({
  selector: 'list-end',
  imports: [EmptyState, IonSpinner, LoadFailed, RowSkeletons, TranslatorPipe],
  template: `
    @if (list().failed()) {
      <load-failed (retry)="list().loadMore()" />
    } @else if (list().empty()) {
      @if (emptyMessage(); as message) {
        <empty-state [message]="message | translator" [icon]="emptyIcon()">
          <ng-content />
        </empty-state>
      }
    } @else if (list().loading()) {
      @if (list().rows().length) {
        <ion-spinner />
        @if (loadingMessage(); as message) {
          <p>{{ message | translator }}</p>
        }
      } @else {
        <row-skeletons />
      }
    }
  `,
  styles: `
    :host {
      display: block;
      min-height: 1px;
    }
    ion-spinner {
      display: block;
      margin: var(--space-l) auto;
    }
    p {
      text-align: center;
    }
  `,
})
export class ListEnd {
  readonly list =
    input.required<
      Pick<PagedList<unknown>, 'rows' | 'loading' | 'failed' | 'empty' | 'loadMore'>
    >();
  /** Key of the text for an empty list. Without it, an empty list shows nothing. */
  readonly emptyMessage = input<string>();
  readonly emptyIcon = input<string>();
  /** Key of the text below the spinner. */
  readonly loadingMessage = input<string>();

  constructor() {
    onReachingEnd(
      () => this.list().rows(),
      () => this.list().rows().length && !this.list().failed() && this.list().loadMore(),
    );
  }
}
