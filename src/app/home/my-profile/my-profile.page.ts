import { Location } from '@angular/common';
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { copyOutline } from 'ionicons/icons';
import { of } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { Downloader } from '../../core/files/downloader';
import { getMimeTypeFromFileName } from '../../core/files/mime-types';
import { load } from '../../core/http/load';
import { AdditionalDetail } from '../../core/models/records';
import { Clipboard } from '../../core/platform/clipboard';
import { Outside } from '../../core/platform/outside';
import { PersistentStore } from '../../core/store/persistent-store';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageBanner } from '../../core/ui/page-banner';
import { PageHeader } from '../../core/ui/page-header';
import { UserPicture } from '../../core/ui/user-picture';
import { SessionGuard } from '../../core/user/session-guard';
import { OwnProfile, Person } from '../own-profile';
import { ProfileRow, profileSections } from './profile-sections';

/** Everything that the school knows of a person: the user himself, or a student whom a teacher picked. */
@Component({
  selector: 'page-my-profile',
  imports: [
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    PageBanner,
    PageHeader,
    TranslatorPipe,
    UserPicture,
  ],
  templateUrl: './my-profile.page.html',
  styleUrl: './my-profile.page.css',
})
export class MyProfilePage {
  private readonly sessions = inject(SessionGuard);
  private readonly ownProfile = inject(OwnProfile);
  private readonly store = inject(PersistentStore);
  private readonly common = inject(CommonService);
  private readonly clipboard = inject(Clipboard);
  private readonly outside = inject(Outside);
  private readonly downloader = inject(Downloader);

  readonly copyIcon = copyOutline;
  readonly genders: Record<string, string> = { m: 'my_profile.male', f: 'my_profile.female' };
  private readonly picked = (inject(Location).getState() as { profile?: Person } | null)?.profile;

  readonly profile = load({
    stream: () => {
      if (this.picked) return of(this.picked);
      const session = this.sessions.open();
      return session ? this.ownProfile.load(session) : of(this.store.get<Person>('user') ?? {});
    },
    loader: this.picked ? undefined : 'Loading profile',
    otherwise: null,
  });
  readonly sections = computed(() => profileSections(this.profile.value() ?? {}));

  /** Who it is, as the phone knew him when the page opened. */
  readonly person = linkedSignal<Person | undefined, Person | undefined>({
    source: () => this.profile.value(),
    computation: (newest, previous) => (previous?.value?.fullName ? previous.value : newest),
  });
  readonly isEmployee = computed(
    () => !!this.person() && !this.picked && this.store.get('userrole') === 'employee',
  );

  open({ value, action, file }: ProfileRow): void {
    if (action === 'call') void this.outside.call(value);
    if (action === 'mail') void this.outside.mail(value);
    if (file) this.downloadFile(file);
  }

  async copy(text: string): Promise<void> {
    await this.clipboard.write(text);
    await this.common.presentToast('Copied', 1000);
  }

  private downloadFile({ photo_url, photo_file_name }: AdditionalDetail): void {
    void this.downloader.downloadWithNotice({
      fileName: photo_file_name!,
      mimeType: getMimeTypeFromFileName(photo_file_name!),
      url: photo_url!,
    });
  }
}

export const MyProfilePageModule: Routes = [{ path: '', component: MyProfilePage }];
