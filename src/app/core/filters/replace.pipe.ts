import { Pipe, PipeTransform } from '@angular/core';

/** Replaces parts of a text: `{{ 'total - paid' | replace: ['-', ' '] : ['_', '_'] }}` is "total___paid". */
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
