import { Pipe, PipeTransform } from '@angular/core';

/**
 * Joins texts, some of which may be missing: `{{ [exam.start, exam.end] | joined }}` is "09:00 - 10:30", or
 * "09:00" without an end.
 */
@Pipe({ name: 'joined' })
export class JoinedPipe implements PipeTransform {
  transform(parts: readonly unknown[], separator = ' - '): string {
    return parts.filter((part) => part != null && part !== '').join(separator);
  }
}
