import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TopicBus } from '../core/bus/topic-bus';
import { DirectorySchool, MultiSchoolService } from '../core/school/multi-school.service';
import { SavedSchool } from '../core/store/stored';
import { UserService } from '../core/user/user.service';

/** Goes to a school: straight home where somebody is signed in, else to its landing page. */
@Service()
export class SchoolChoice {
  private readonly schools = inject(MultiSchoolService);
  private readonly user = inject(UserService);
  private readonly bus = inject(TopicBus);
  private readonly navigation = inject(NavController);
  private opening = false;

  /** Deaf until the school is open: its language may take a moment, and an impatient user taps again. */
  async open(school: DirectorySchool | SavedSchool): Promise<void> {
    if (this.opening) return;
    this.opening = true;
    try {
      await this.schools.switchSchool(school);
      this.bus.publish('load:menu');
      if (this.user.getAccessToken())
        await this.navigation.navigateRoot('/tabs', { replaceUrl: true });
      else await this.navigation.navigateForward('/tutorial', { state: { school } });
    } finally {
      this.opening = false;
    }
  }
}
