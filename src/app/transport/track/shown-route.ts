import { Service } from '@angular/core';
import type { Id } from '../../core/models/model';

/**
 * The route on the track page. The page only gets the push notifications about this route. The id is null if
 * the map updates itself, because the page then needs none.
 */
@Service()
export class ShownRoute {
  id?: Id | null;
}
