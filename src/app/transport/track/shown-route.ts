import { Service } from '@angular/core';
import type { Id } from '../../core/models/model';

/**
 * The route on the track page, which only gets the push notifications about this route. The id is null if the
 * map updates itself: the page then gets no push notifications.
 */
@Service()
export class ShownRoute {
  id?: Id | null;
}
