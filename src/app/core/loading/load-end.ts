import { Component, computed, input } from '@angular/core';
import { TranslatorPipe } from '../texts/translator.pipe';
import { RowSkeletons } from '../ui/row-skeletons';
import { Loaded } from './load';
import { LoadFailed } from './load-failed';
import { RenewalFailed } from './renewal-failed';

type Part = Pick<Loaded<unknown>, 'value' | 'isLoading' | 'error' | 'reload'>;

/**
 * Shows that a value of `load()` is loading, or that it has failed, with a "Try again" button. One
 * `load-end` works for several values. It shows nothing once they are there:
 *
 *     @if (album.value(); as album) { … }
 *     <load-end [of]="album" />    or    <load-end [of]="[album, comments]" />
 *
 * If the page is useful without the value, such as the choices of a filter, set `quiet` to its name. Then
 * only a failure shows, in one line: `<load-end [of]="batches" [quiet]="'filter.batch' | translator" />`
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
    } @else if (isLoading() && quiet() === undefined) {
      <row-skeletons [rows]="rows()" />
    }
  `,
})
export class LoadEnd {
  readonly of = input.required<Part | readonly Part[]>();
  readonly quiet = input<string>();
  /** Number of grey rows that show while the value loads. */
  readonly rows = input<number | string>(6);

  private readonly parts = computed(() => [this.of()].flat<(Part | readonly Part[])[]>());
  protected readonly failed = computed(() => this.parts().filter((part) => part.error()));
  protected readonly isLoading = computed(() =>
    this.parts().some((part) => part.isLoading() && part.value() === undefined),
  );

  protected retry(): void {
    for (const part of this.failed()) part.reload();
  }
}
