import { Component, computed, input, output } from '@angular/core';
import { personOutline } from 'ionicons/icons';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { MoreRows } from '../../core/lists/more-rows';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { RecipientList, RecipientProfile } from '../models';
import { PersonRow } from '../person-row';
import { RoleNamePipe } from '../role-name.pipe';

type Contact = Pick<RecipientList, 'profile' | 'role'>;

/** A list of people. With a tap, the user chooses the recipient of a message. */
@Component({
  selector: 'contact-list',
  imports: [JoinedPipe, MoreRows, PersonRow, RoleNamePipe, TranslatorPipe],
  template: `
    @for (contact of contactsWithProfile().slice(0, more.count()); track contact) {
      @let person = contact.profile;
      <button type="button" (click)="pick.emit(withRole(contact))">
        <person-row
          [icon]="line() === 'children' ? personOutline : undefined"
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
    <more-rows #more [of]="contactsWithProfile()" />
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
  /** The text below each name. For guardians, "children" shows their children, and an icon instead of the photo. */
  readonly line = input<'tagLine' | 'role' | 'batch' | 'children'>('tagLine');
  readonly pick = output<RecipientProfile>();
  /** The user can't write to a contact without a profile, because the recipient's id is missing. */
  protected readonly contactsWithProfile = computed(() =>
    this.contacts().filter(({ profile }) => !!profile),
  );
  protected readonly personOutline = personOutline;

  /** The server may send the role beside the profile. The form for the message needs it in the profile. */
  protected withRole({ profile, role }: Contact): RecipientProfile {
    return { ...profile, role: (profile.role ?? role)?.trim().toLowerCase() };
  }
}
