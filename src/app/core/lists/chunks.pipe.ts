import { Pipe, PipeTransform } from '@angular/core';

/**
 * Cuts a long list that came in one reply, so that a slow phone draws no more than is looked at:
 *
 *     @for (chunk of comments() | chunks; track $index) {
 *       @defer (on viewport) { …each of the chunk… } @placeholder { <row-skeletons /> }
 *     }
 */
@Pipe({ name: 'chunks' })
export class ChunksPipe implements PipeTransform {
  transform<Row>(rows: readonly Row[] = [], length = 30): Row[][] {
    return Array.from({ length: Math.ceil(rows.length / length) }, (_, index) =>
      rows.slice(index * length, (index + 1) * length),
    );
  }
}
