/*
 * Lists the schools saved on the device and lets users open, add or remove them. The saved record
 * in `MultiSchoolService` is the source, and the `schools` signal is a copy for the view, so each
 * change of the record must be followed by a new read. Removal goes through a question that users
 * can switch off, and removing the last school leads to `/school-login`.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { AlertController } from '@ionic/angular/alert-controller';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { CommonService } from '../../core/feedback/common.service';
import { MAX_SCHOOLS, MultiSchoolService } from '../../core/school/multi-school.service';
import { SyncStore } from '../../core/store/sync-store';
import { Texts } from '../../core/texts/texts.service';
import { LanguageButton } from '../../core/texts/language-button';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageBanner } from '../../core/ui/page-banner';
import { SchoolLogo } from '../../core/ui/school-logo';
import { SchoolChoice } from '../school-choice';

addIcons({ close });

/** The saved schools. Users can open, add and remove schools. */
@Component({
  selector: 'page-schools-list',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LanguageButton,
    PageBanner,
    SchoolLogo,
    TranslatorPipe,
  ],
  templateUrl: './schools-list.page.html',
  styles: `
    div {
      display: flex;
      align-items: center;
    }
    ion-item {
      flex: 1;
      min-width: 0;
    }
    ion-item img {
      width: 56px;
      height: 56px;
      object-fit: contain;
      margin-block: var(--space-s);
    }
    /* Limits the size of large texts, so that each word of a name fits. */
    h2 {
      font-size: min(var(--text-m), 7vw);
    }
    .full {
      opacity: 0.5;
    }
    ion-footer {
      padding: var(--space-m);
    }
  `,
})
export class SchoolsListPage {
  private readonly schoolService = inject(MultiSchoolService);
  private readonly syncStore = inject(SyncStore);
  private readonly texts = inject(Texts);
  private readonly common = inject(CommonService);
  private readonly alerts = inject(AlertController);
  private readonly navigation = inject(NavController);
  readonly choice = inject(SchoolChoice);

  /**
   * The initial value calls `savedSchools`, which uses `schoolService`. Fields are set in the
   * order of their declaration, so the injected service must stay above this line.
   */
  readonly schools = signal(this.savedSchools());
  /**
   * Follows the signal and not the store, so it is only as recent as the last `schools.set`. `>=`
   * also covers a list that is already longer than the limit.
   */
  readonly isFull = computed(() => this.schools().length >= MAX_SCHOOLS);

  /**
   * Ionic keeps a page alive while another one lies on top of it, so the fields aren't set again
   * on the way back. This reads the schools that were saved in the meantime.
   */
  ionViewWillEnter(): void {
    this.schools.set(this.savedSchools());
  }

  /**
   * At the limit, the tap still gets an answer: a toast explains why no search opens.
   */
  addNewSchool(): void {
    if (this.isFull()) void this.common.presentToast('school_search.toast_max_schools_text', 1000);
    else void this.navigation.navigateForward('/school-search');
  }

  async showConfirmationBox(id: string): Promise<void> {
    // The store holds text, so the comparison is with the string 'false'. A missing entry, as on
    // first use, shows the question.
    if (this.syncStore.getItem('showRemoveSchoolPrompt') === 'false') return this.removeSchool(id);
    const text = (name: string) => this.texts.get(`school_search.${name}`);
    const alert = await this.alerts.create({
      cssClass: 'question',
      subHeader: text('remove_school_confirmation_text'),
      message: text('are_you_sure_text'),
      inputs: [
        {
          type: 'checkbox',
          label: text('dont_ask_again_text'),
          // Runs when the checkbox changes, not when a button is pressed. Ticking stores the
          // choice, and unticking removes the entry, which brings back the default of asking.
          handler: ({ checked }) => {
            if (checked) this.syncStore.setItem('showRemoveSchoolPrompt', 'false');
            else this.syncStore.removeItem('showRemoveSchoolPrompt');
          },
        },
      ],
      buttons: [
        { text: text('cancel'), role: 'cancel' },
        { text: text('ok'), handler: () => this.removeSchool(id) },
      ],
    });
    await alert.present();
  }

  /**
   * The order matters: the service must drop the school before the list is read again, because the
   * new list decides whether any school is left.
   */
  private removeSchool(id: string): void {
    this.schoolService.removeLoggedInSchool(id);
    this.schools.set(this.savedSchools());
    // `replaceUrl` replaces the history entry of this page, so that going back doesn't lead to an
    // empty list.
    if (!this.schools().length)
      void this.navigation.navigateRoot('/school-login', { replaceUrl: true });
  }

  /**
   * Turns the record, whose keys are the school ids, into rows for the view. No record at all
   * gives an empty list. JavaScript puts keys that are whole numbers first, in ascending order, so
   * "12" and "7" are listed as 7, 12, whichever was saved first.
   */
  private savedSchools() {
    const schools = this.schoolService.getLoggedInSchools() ?? {};
    return Object.entries(schools).map(([id, school]) => ({ id, school }));
  }
}

const SchoolsListPageModule: Routes = [{ path: '', component: SchoolsListPage }];

export default SchoolsListPageModule;
