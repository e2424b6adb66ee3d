import { Location } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { copyOutline } from 'ionicons/icons';
import { CommonService } from '../../core/feedback/common.service';
import { Downloader } from '../../core/files/downloader';
import { getMimeTypeFromFileName } from '../../core/files/mime-types';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { load } from '../../core/loading/load';
import { AdditionalDetail } from '../../core/models/records';
import { Clipboard } from '../../core/platform/clipboard';
import { Outside } from '../../core/platform/outside';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { LoadEnd } from '../../core/loading/load-end';
import { PageBanner } from '../../core/ui/page-banner';
import { PageHeader } from '../../core/ui/page-header';
import { UserPicture } from '../../core/ui/user-picture';
import { SessionGuard } from '../../core/user/session-guard';
import { UserService } from '../../core/user/user.service';
import { OwnProfile, Person } from '../own-profile';
import { ProfileRow, profileSections } from './profile-sections';

/** All that the school knows about a person: the user, or a student whom a teacher has chosen. */
@Component({
  selector: 'page-my-profile',
  imports: [
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    JoinedPipe,
    LoadEnd,
    PageBanner,
    PageHeader,
    TranslatorPipe,
    UserPicture,
  ],
  templateUrl: './my-profile.page.html',
  styleUrl: './my-profile.page.css',
})
export class MyProfilePage {
  private readonly ownProfile = inject(OwnProfile);
  private readonly common = inject(CommonService);
  private readonly clipboard = inject(Clipboard);
  private readonly outside = inject(Outside);
  private readonly downloader = inject(Downloader);

  readonly copyIcon = copyOutline;
  readonly genders: Partial<Record<string, string>> = {
    m: 'my_profile.male',
    f: 'my_profile.female',
  };
  private readonly chosenStudent = (inject(Location).getState() as { profile?: Person } | null)
    ?.profile;

  private readonly initialPerson = this.chosenStudent ?? this.ownProfile.stored();
  private readonly session = this.chosenStudent ? undefined : inject(SessionGuard).open();

  readonly isEmployee = !this.chosenStudent && inject(UserService).getRole() === 'employee';
  readonly profile = load({
    params: () => this.session,
    stream: (session) => this.ownProfile.load(session),
  });
  readonly sections = computed(() => {
    const record = this.chosenStudent ?? this.profile.value();
    if (record) return profileSections(record);
    // Hide empty sections until the record is loaded: the phone may not have their data yet.
    return profileSections(this.initialPerson).filter(({ rows }) => rows.length);
  });
  /** For the banner: the record from when the page opened, or the loaded one if that has no name. */
  readonly person = computed(() =>
    this.initialPerson.fullName ? this.initialPerson : (this.profile.value() ?? this.initialPerson),
  );

  open({ value, action, file }: ProfileRow): void {
    if (action === 'call') void this.outside.call(value);
    if (action === 'mail') void this.outside.mail(value);
    if (file) this.downloadFile(file);
  }

  async copy(text: string): Promise<void> {
    await this.clipboard.write(text);
    await this.common.presentToast('toast.copied', 1000);
  }

  private downloadFile({ photo_url, photo_file_name }: AdditionalDetail): void {
    void this.downloader.downloadWithNotice({
      fileName: photo_file_name!,
      mimeType: getMimeTypeFromFileName(photo_file_name),
      url: photo_url!,
    });
  }
}

const MyProfilePageModule: Routes = [{ path: '', component: MyProfilePage }];

export default MyProfilePageModule;
