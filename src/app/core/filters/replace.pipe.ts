import { Pipe, PipeTransform } from '@angular/core';

/** `label | replace: ['-', ' '] : ['_', '_']` */
@Pipe({ name: 'replace' })
export class ReplacePipe implements PipeTransform {
  transform(
    text: string | number | null | undefined,
    searched: string[],
    replacements: string[],
  ): string {
    return searched.reduce(
      (result, part, i) => result.split(part).join(replacements[i]),
      String(text ?? ''),
    );
  }
}
