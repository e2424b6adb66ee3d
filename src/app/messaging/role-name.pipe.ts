import { inject, Pipe, PipeTransform } from '@angular/core';
import { Texts } from '../core/texts/texts.service';

/** Translates a role: `{{ person.role | roleName }}`. The school's own names for roles stay as they are. */
@Pipe({ name: 'roleName', pure: false })
export class RoleNamePipe implements PipeTransform {
  private readonly texts = inject(Texts);

  transform(role: string | undefined): string {
    const name = role?.trim() ?? '';
    return name && this.texts.get(`messages.${name.toLowerCase()}`, null, name);
  }
}
