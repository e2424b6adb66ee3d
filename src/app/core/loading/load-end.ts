import { Component, computed, input } from '@angular/core';
import { TranslatorPipe } from '../texts/translator.pipe';
import { RowSkeletons } from '../ui/row-skeletons';
import { Loaded } from './load';
import { LoadFailed } from './load-failed';
import { RenewalFailed } from './renewal-failed';

type Part = Pick<Loaded<unknown>, 'value' | 'isLoading' | 'error' | 'reload'>;

/**
 * Stands where something from the server is missing: tells that it is on its way, or that it could
 * not be loaded, with one "Try again" for all parts of a page. Else it is not to be seen:
 *
 *     @if (album.value(); as album) { … }
 *     <load-end [of]="album" />    or    <load-end [of]="[album, comments]" />
 *
 * Where the page is of use without it, as without a list to choose from, a quiet line tells of
 * failures alone, and what is missing: `<load-end [of]="batches" [quiet]="'filter.batch' | translator" />`
 */
@Component({
  selector: 'load-end',
  imports: [LoadFailed, RenewalFailed, RowSkeletons, TranslatorPipe],
  template: `
    @if (failed().length) {
      @if (quiet(); as name) {
        <renewal-failed
          [text]="name + ': ' + ('common.load_failed' | translator)"
          (retry)="retry()"
        />
      } @else {
        <load-failed (retry)="retry()" />
      }
    } @else if (coming() && quiet() === undefined) {
      <row-skeletons [rows]="rows()" />
    }
  `,
})
export class LoadEnd {
  readonly of = input.required<Part | readonly Part[]>();
  readonly quiet = input<string>();
  /** How many rows the placeholder has. */
  readonly rows = input<number | string>(6);

  private readonly parts = computed(() => [this.of()].flat<(Part | readonly Part[])[]>());
  protected readonly failed = computed(() => this.parts().filter((part) => part.error()));
  protected readonly coming = computed(() =>
    this.parts().some((part) => part.isLoading() && part.value() === undefined),
  );

  protected retry(): void {
    for (const part of this.failed()) part.reload();
  }
}
