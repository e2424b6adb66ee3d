import { Location } from '@angular/common';
import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { CommonService } from '../../core/feedback/common.service';
import { isSet, statusOf } from '../../core/http/reply';
import { Failures } from '../../core/loading/failures.service';
import { LoadFailed } from '../../core/loading/load-failed';
import { onReentry } from '../../core/loading/reentry';
import { Outside } from '../../core/platform/outside';
import { SchoolContact } from '../../core/school/school-contact';
import { SchoolDetails } from '../../core/school/school-details';
import { AppSettings } from '../../core/settings/app-settings';
import { PersistentStore } from '../../core/store/persistent-store';
import { LanguageButton } from '../../core/texts/language-button';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageBanner } from '../../core/ui/page-banner';
import { PageHeader } from '../../core/ui/page-header';
import { SchoolLogo } from '../../core/ui/school-logo';
import { ProfileService } from '../../core/user/profile.service';
import { UserService } from '../../core/user/user.service';
import { schoolChoicePage } from '../first-screen';

/** The landing page of a school, for users who are not signed in. */
@Component({
  selector: 'page-tutorial',
  imports: [
    IonButton,
    IonContent,
    IonSpinner,
    LanguageButton,
    LoadFailed,
    PageBanner,
    PageHeader,
    SchoolContact,
    SchoolLogo,
    TranslatorPipe,
  ],
  templateUrl: './tutorial.page.html',
  styleUrl: './tutorial.page.css',
})
export class TutorialPage {
  private readonly schoolDetails = inject(SchoolDetails);
  private readonly store = inject(PersistentStore);
  private readonly user = inject(UserService);
  private readonly failures = inject(Failures);
  private readonly common = inject(CommonService);
  private readonly profile = inject(ProfileService);
  private readonly bus = inject(TopicBus);
  private readonly navigation = inject(NavController);
  private readonly destroyRef = inject(DestroyRef);
  readonly outside = inject(Outside);

  readonly settings = AppSettings;
  readonly backTo = schoolChoicePage(this.store.get('schools'));
  /** The school's name until its details have loaded. For a new school, the name comes from the school search. */
  private readonly knownName =
    (inject(Location).getState() as { school?: { school_title?: string } } | null)?.school
      ?.school_title ||
    this.store.get('SCHOOL_NAME') ||
    AppSettings.SCHOOL_NAME;
  private readonly details = signal(this.schoolDetails.preloaded);
  readonly school = computed(() => this.details()?.schoolDetails);
  readonly pages = computed(() => this.details()?.connectAppPages ?? []);
  readonly schoolName = computed(() => this.school()?.schoolName ?? this.knownName);
  readonly schoolLogo = signal<string | undefined>(undefined);
  readonly schoolCover = signal<string | undefined>(undefined);
  readonly state = signal<'loading' | 'shown' | 'failed' | 'closed'>(
    this.details() ? 'shown' : 'loading',
  );

  constructor() {
    this.showPictures();
    void this.getSchool();
    onReentry(() => void this.getSchool());
  }

  async getSchool(): Promise<void> {
    if (this.state() !== 'shown') this.state.set('loading');
    try {
      this.details.set(await this.schoolDetails.refresh());
      this.showPictures();
      this.bus.publish('school:load', {});
      if (await this.isSignedIn()) await this.openTabs();
      else this.state.set('shown');
    } catch (error) {
      this.failures.mention(error, { forbidden: 'stay' });
      if (statusOf(error) === 403) this.state.set('closed');
      else if (this.state() !== 'shown') this.state.set('failed');
    }
  }

  async startApp(): Promise<void> {
    if (this.user.getAccessToken()) return this.openTabs();
    await this.navigation.navigateForward(
      AppSettings.DEMO_MODE ? '/demo-login-email' : '/login-email',
    );
  }

  openStaticPage(id: number): void {
    void this.navigation.navigateForward(`/static-page/${id}`);
  }

  /**
   * A refused request (403) brings signed-in users to this page. If the server refuses their dashboard, too,
   * they must sign in again. Otherwise, the app would go back and forth between this page and home.
   */
  private async isSignedIn(): Promise<boolean> {
    // Users who must choose a new password and leave that page are signed out in a moment.
    if (!this.user.getAccessToken() || isSet(this.user.IsPasswordResetRequired())) return false;
    const isEmployee = this.user.getRole() === 'employee';
    try {
      await firstValueFrom(
        isEmployee ? this.profile.loadEmployeeDashboard() : this.profile.getStudentDashboard(),
      );
    } catch (error) {
      if (![401, 403].includes(statusOf(error)!)) return true;
      this.user.logout();
      void this.common.presentToast('errors.session_expired', 4000);
      return false;
    }
    return true;
  }

  private showPictures(): void {
    this.schoolLogo.set(this.store.get('logo_profile_url') ?? AppSettings.SCHOOL_LOGO);
    this.schoolCover.set(this.store.get('cover_url'));
  }

  private async openTabs(): Promise<void> {
    // The user may have left this page while the request was in flight.
    if (!this.destroyRef.destroyed)
      await this.navigation.navigateRoot('/tabs', { replaceUrl: true });
  }
}

const TutorialPageModule: Routes = [{ path: '', component: TutorialPage }];

export default TutorialPageModule;
