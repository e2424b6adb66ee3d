import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { callOutline, globeOutline, locationOutline, mailOutline } from 'ionicons/icons';
import { Outside } from '../platform/outside';
import { TranslatorPipe } from '../texts/translator.pipe';
import { Tutorial } from './tutorial';

/** Shows how to reach a school: `<school-contact [school]="details.schoolDetails" />`. */
@Component({
  selector: 'school-contact',
  imports: [IonIcon, TranslatorPipe],
  template: `
    <ul class="lines">
      @if (school().schoolAddress; as address) {
        <li class="nav-row">
          <ion-icon [icon]="addressIcon" aria-hidden="true" />
          <div>
            <p>{{ 'my_institution.address' | translator }}</p>
            <!-- Angular cleans this HTML. The component server-markup would add much code to the landing page. -->
            <div class="address" dir="auto" [innerHTML]="address"></div>
          </div>
        </li>
      }
      @for (contact of contacts(); track contact.name) {
        @if (contact.address) {
          <li>
            <button class="nav-row" (click)="contact.open(contact.address)">
              <ion-icon [icon]="contact.icon" aria-hidden="true" />
              <div>
                <p>{{ contact.name | translator }}</p>
                <bdi>{{ contact.address }}</bdi>
              </div>
            </button>
          </li>
        }
      }
    </ul>
  `,
  styles: `
    .lines {
      margin: var(--space-m);
    }
    .address {
      /* Disables links in the address, which would open in place of the app. */
      pointer-events: none;
      /* An address in another language starts on the same side as its label. */
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
  `,
})
export class SchoolContact {
  readonly school = input.required<Partial<Tutorial['schoolDetails']>>();
  private readonly outside = inject(Outside);

  readonly addressIcon = locationOutline;
  readonly contacts = computed(() => {
    const { schoolContactNo, schoolEmail, schoolWebsite } = this.school();
    return [
      {
        name: 'my_institution.contact',
        icon: callOutline,
        address: schoolContactNo,
        open: (number: string) => this.outside.call(number),
      },
      {
        name: 'my_institution.email',
        icon: mailOutline,
        address: schoolEmail,
        open: (address: string) => this.outside.mail(address),
      },
      {
        name: 'my_institution.website',
        icon: globeOutline,
        address: schoolWebsite,
        open: (address: string) => this.outside.openInApp(address),
      },
    ];
  });
}
