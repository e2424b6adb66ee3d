import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { callOutline, globeOutline, locationOutline, mailOutline } from 'ionicons/icons';
import { Outside } from '../platform/outside';
import { TranslatorPipe } from '../texts/translator.pipe';
import { Tutorial } from './tutorial';

/** Where a school is and how to reach it, as far as it says so: `<school-contact [school]="details.schoolDetails" />`. */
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
            <!-- The framework cleans it; what cleans whole pages is too much for the landing page. -->
            <div class="address" dir="auto" [innerHTML]="address"></div>
          </div>
        </li>
      }
      @for (way of ways(); track way.name) {
        @if (way.address) {
          <li>
            <button class="nav-row" (click)="way.open(way.address)">
              <ion-icon [icon]="way.icon" aria-hidden="true" />
              <div>
                <p>{{ way.name | translator }}</p>
                <bdi>{{ way.address }}</bdi>
              </div>
            </button>
          </li>
        }
      }
    </ul>
  `,
  // An address in another language stays below its label.
  styles: `
    .lines {
      margin: var(--space-m);
    }
    .address {
      /* Links in it do nothing. */
      pointer-events: none;
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
  `,
})
export class SchoolContact {
  readonly school = input.required<Partial<Tutorial['schoolDetails']>>();
  private readonly outside = inject(Outside);

  readonly addressIcon = locationOutline;
  readonly ways = computed(() => {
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
