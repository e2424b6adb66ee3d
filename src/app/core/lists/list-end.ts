/*
 * Turns the signals of a `PagedList` into what stands below its rows, and answers scrolling and
 * retries with `loadMore()`. The list holds all the state. At most one of failure, empty text and
 * first spinner appears, while the infinite scroll stays in the template and is merely disabled,
 * so the required `viewChild` finds it in every state.
 */
import { Component, effect, input, viewChild } from '@angular/core';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { IonInfiniteScrollContent } from '@ionic/angular/ion-infinite-scroll-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatorPipe } from '../texts/translator.pipe';
import { EmptyState } from '../ui/empty-state';
import { LoadFailed } from '../ui/load-failed';
import { PagedList } from './paged-list';

/** Stands below the rows of a `PagedList`: asks for the next page, tells of a failure or of an empty list. */
@Component({
  selector: 'list-end',
  imports: [
    EmptyState,
    IonInfiniteScroll,
    IonInfiniteScrollContent,
    IonSpinner,
    LoadFailed,
    TranslatorPipe,
  ],
  template: `
    @if (list().failed()) {
      <load-failed (retry)="list().loadMore()" />
    } @else if (list().empty()) {
      <empty-state [message]="emptyMessage() | translator" />
    } @else if (list().loading() && !list().rows().length) {
      <ion-spinner />
    }
    <ion-infinite-scroll
      [disabled]="list().failed() || list().ended() || !list().rows().length"
      (ionInfinite)="list().loadMore()"
    >
      <ion-infinite-scroll-content />
    </ion-infinite-scroll>
  `,
  styles: 'ion-spinner { display: block; margin: var(--space-l) auto }',
})
export class ListEnd {
  readonly list = input.required<PagedList<unknown>>();
  /** Key of the text for a list without rows. */
  readonly emptyMessage = input.required<string>();
  private readonly scroll = viewChild.required(IonInfiniteScroll);

  constructor() {
    // After `ionInfinite`, Ionic waits for `complete()` before it asks again. `loading` also ends
    // with a failure, so a failed page does not leave the scroll element waiting.
    effect(() => {
      if (!this.list().loading()) void this.scroll().complete();
    });
  }
}
