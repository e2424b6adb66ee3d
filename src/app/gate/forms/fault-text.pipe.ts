import { inject, Pipe, PipeTransform } from '@angular/core';
import { Texts } from '../../core/texts/texts.service';
import type { Fault } from './fields';

/** Says what is wrong with a field: `fault | faultText: field.label`. A label is a text, or its key. */
// Not pure: the text changes with the language.
@Pipe({ name: 'faultText', pure: false })
export class FaultTextPipe implements PipeTransform {
  private readonly texts = inject(Texts);

  transform(fault: Fault | undefined, label = ''): string | undefined {
    return fault && this.texts.get(fault.text, { ...fault, field: this.texts.get(label) });
  }
}
