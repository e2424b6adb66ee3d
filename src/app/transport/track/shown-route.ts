import { Service } from '@angular/core';
import type { Id } from '../../core/models/model';

/**
 * Which route the track page shows, for the shell: a push of another bus is not the page's business.
 * Null where the map moves its bus by itself, and the page takes no news at all.
 */
@Service()
export class ShownRoute {
  id?: Id | null;
}
