import { Pipe, PipeTransform } from '@angular/core';

/** `name | trim: 'right' : 8` removes the last eight characters. `name | trim: 'left' : 8` keeps only these. */
@Pipe({ name: 'trim' })
export class TrimPipe implements PipeTransform {
  transform(
    text: string | number | null | undefined,
    cutOff: 'left' | 'right',
    count: number,
  ): string {
    const characters = [...String(text ?? '')];
    const cut = Math.max(0, characters.length - count);
    return (cutOff === 'right' ? characters.slice(0, cut) : characters.slice(cut)).join('');
  }
}
