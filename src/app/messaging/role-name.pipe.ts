import { inject, Pipe, PipeTransform } from '@angular/core';
import { Texts } from '../core/texts/texts.service';

/** `{{ person.role | roleName }}`: in the user's language, unless the school has named the role itself. */
@Pipe({ name: 'roleName', pure: false })
export class RoleNamePipe implements PipeTransform {
  private readonly texts = inject(Texts);

  transform(role: string | undefined): string {
    const name = role?.trim() ?? '';
    return name && this.texts.get(`messages.${name.toLowerCase()}`, null, name);
  }
}
