import { Component, computed, input, output } from '@angular/core';
import { personOutline } from 'ionicons/icons';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { MoreRows } from '../../core/lists/more-rows';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { RecipientList, RecipientProfile } from '../models';
import { PersonRow } from '../person-row';
import { RoleNamePipe } from '../role-name.pipe';

type Contact = Pick<RecipientList, 'profile' | 'role'>;

/** People to write to: a tap picks one. */
@Component({
  selector: 'contact-list',
  imports: [JoinedPipe, MoreRows, PersonRow, RoleNamePipe, TranslatorPipe],
  template: `
    @for (contact of known().slice(0, more.count()); track contact) {
      @let person = contact.profile;
      <button type="button" (click)="pick.emit(withRole(contact))">
        <person-row
          [icon]="line() === 'ward' ? personOutline : undefined"
          [photo]="person.profilePhoto"
          [name]="person.fullName"
          [text]="
            line() === 'role'
              ? (contact.role | roleName)
              : line() === 'batch'
                ? ('students.batch' | translator) +
                  ([person.batchCourseName, person.batchName] | joined)
                : person.tagLine
          "
        />
      </button>
    }
    <more-rows #more [of]="known()" />
  `,
  styles: `
    button {
      display: block;
      width: 100%;
      padding: 0 var(--space-m);
    }
  `,
})
export class ContactList {
  readonly contacts = input.required<readonly Contact[]>();
  /** What stands below the names; parents are told by their wards, and have a symbol for a picture. */
  readonly line = input<'tagLine' | 'role' | 'batch' | 'ward'>('tagLine');
  readonly pick = output<RecipientProfile>();
  /** Somebody of whom nothing is known can't be written to. */
  protected readonly known = computed(() => this.contacts().filter(({ profile }) => !!profile));
  protected readonly personOutline = personOutline;

  /** The role may stand beside the person, and tells how to write to him. */
  protected withRole({ profile, role }: Contact): RecipientProfile {
    return { ...profile, role: (profile.role ?? role)?.trim().toLowerCase() };
  }
}
