import { Pipe, PipeTransform } from '@angular/core';

/** Joins what is there: `[exam.start, exam.end] | joined` is "09:00 - 10:30", and "09:00" without an end. */
@Pipe({ name: 'joined' })
export class JoinedPipe implements PipeTransform {
  transform(parts: readonly unknown[], separator = ' - '): string {
    return parts.filter((part) => part != null && part !== '').join(separator);
  }
}
