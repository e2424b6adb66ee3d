import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { callOutline, mailOutline, personOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { load } from '../../core/loading/load';
import { assertData } from '../../core/http/reply';
import { Outside } from '../../core/platform/outside';
import { Tutorial } from '../../core/school/tutorial';
import { PersistentStore } from '../../core/store/persistent-store';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { LoadFailed } from '../../core/loading/load-failed';
import { PageBanner } from '../../core/ui/page-banner';
import { PageHeader } from '../../core/ui/page-header';
import { RowSkeletons } from '../../core/ui/row-skeletons';
import { SchoolLogo } from '../../core/ui/school-logo';
import { ProfileService } from '../../core/user/profile.service';

/** Shows the person to contact if signing in fails. */
@Component({
  selector: 'page-contact-admin',
  imports: [
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LoadFailed,
    PageBanner,
    PageHeader,
    RowSkeletons,
    SchoolLogo,
    TranslatorPipe,
  ],
  template: `
    <page-header [heading]="'contact_admin.title' | translator" backTo="/tutorial" />
    <ion-content>
      <page-banner>
        <img [schoolLogo]="schoolLogo" alt="" />
        <h1>{{ school()?.schoolDetails?.schoolName }}</h1>
      </page-banner>

      <section>
        <h2>{{ 'contact_admin.trouble_signing_in' | translator }}</h2>
        <p>{{ 'contact_admin.note' | translator }}</p>
      </section>

      @if (details.isLoading()) {
        <row-skeletons rows="3" />
      } @else {
        <ion-list [inset]="true">
          <ion-item>
            <ion-icon slot="start" aria-hidden="true" [icon]="icons.personOutline" />
            <ion-label>
              <p>{{ 'contact_admin.contact_person' | translator }}</p>
              {{ contact()?.contactName }}
            </ion-label>
          </ion-item>
          <ion-item button detail="false" (click)="call()">
            <ion-icon slot="start" aria-hidden="true" [icon]="icons.callOutline" />
            <ion-label>
              <p>{{ 'contact_admin.mobile' | translator }}</p>
              <bdi>{{ contact()?.contactNumber }}</bdi>
            </ion-label>
          </ion-item>
          <ion-item button detail="false" (click)="sendMail()">
            <ion-icon slot="start" aria-hidden="true" [icon]="icons.mailOutline" />
            <ion-label>
              <p>{{ 'contact_admin.email' | translator }}</p>
              <bdi>{{ contact()?.contactEmail }}</bdi>
            </ion-label>
          </ion-item>
        </ion-list>
      }
      @if (details.error()) {
        <load-failed (retry)="details.reload()" />
      }
    </ion-content>
  `,
  styles: 'section { padding: var(--space-m); text-align: center }',
})
export class ContactAdminPage {
  private readonly profile = inject(ProfileService);
  private readonly outside = inject(Outside);

  readonly icons = { callOutline, mailOutline, personOutline };
  readonly schoolLogo = inject(PersistentStore).get('logo_profile_url');
  readonly details = load({
    stream: () =>
      this.profile.getSchool().pipe(
        map(assertData('school_details', 'contact_details')),
        map((reply) => new Tutorial(reply)),
      ),
    // Don't open the landing page: the user may be in the middle of a sign-in.
    forbidden: 'stay',
  });
  readonly school = this.details.value;
  readonly contact = computed(() => this.school()?.contactDetails);

  call(): void {
    const number = this.contact()?.contactNumber;
    if (number) void this.outside.call(number);
  }

  sendMail(): void {
    const address = this.contact()?.contactEmail;
    if (address) void this.outside.mail(address);
  }
}

const ContactAdminPageModule: Routes = [{ path: '', component: ContactAdminPage }];

export default ContactAdminPageModule;
