import { booleanAttribute, Component, computed, input } from '@angular/core';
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
 * Where the page is of use without it, such as for a list to choose from, it is a `quiet` line that
 * tells of failures alone.
 */
@Component({
  selector: 'load-end',
  imports: [LoadFailed, RenewalFailed, RowSkeletons],
  template: `
    @if (failed().length) {
      @if (quiet()) {
        <renewal-failed text="common.load_failed" (retry)="retry()" />
      } @else {
        <load-failed (retry)="retry()" />
      }
    } @else if (coming() && !quiet()) {
      <row-skeletons [rows]="rows()" />
    }
  `,
})
export class LoadEnd {
  readonly of = input.required<Part | readonly Part[]>();
  readonly quiet = input(false, { transform: booleanAttribute });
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
