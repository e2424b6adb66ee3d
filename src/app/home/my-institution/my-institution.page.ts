import { Component, computed, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { megaphoneOutline, personOutline } from 'ionicons/icons';
import { from } from 'rxjs';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Outside } from '../../core/platform/outside';
import { SchoolContact } from '../../core/school/school-contact';
import { SchoolDetails } from '../../core/school/school-details';
import { PersistentStore } from '../../core/store/persistent-store';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageBanner } from '../../core/ui/page-banner';
import { PageHeader } from '../../core/ui/page-header';
import { SchoolLogo } from '../../core/ui/school-logo';

/** The school's page for signed-in users. */
@Component({
  selector: 'page-my-institution',
  imports: [
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LoadEnd,
    PageBanner,
    PageHeader,
    RouterLink,
    SchoolContact,
    SchoolLogo,
    TranslatorPipe,
  ],
  templateUrl: './my-institution.page.html',
  styleUrl: './my-institution.page.css',
})
export class MyInstitutionPage {
  private readonly schoolDetails = inject(SchoolDetails);
  private readonly store = inject(PersistentStore);
  private readonly navigation = inject(NavController);
  readonly outside = inject(Outside);
  readonly icons = { megaphoneOutline, personOutline };

  readonly details = load({ stream: () => from(this.schoolDetails.refresh()) });
  readonly school = this.details.value;
  /** The stored data of the school. It is read again after `details` has updated it. */
  readonly storedSchool = computed(() => {
    this.school();
    return {
      name: this.store.get('SCHOOL_NAME'),
      logo: this.store.get('logo_profile_url'),
      cover: this.store.get('cover_url'),
    };
  });

  openProfile(): void {
    void this.navigation.navigateRoot('/tabs/account', { replaceUrl: true });
  }
}

const MyInstitutionPageModule: Routes = [{ path: '', component: MyInstitutionPage }];

export default MyInstitutionPageModule;
