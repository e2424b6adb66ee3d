import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TopicBus } from '../core/bus/topic-bus';
import { DirectorySchool, MultiSchoolService } from '../core/school/multi-school.service';
import { SavedSchool } from '../core/store/stored';
import { UserService } from '../core/user/user.service';

/** Opens a school: home if the user is signed in there, otherwise the school's landing page. */
@Service()
export class SchoolChoice {
  private readonly schools = inject(MultiSchoolService);
  private readonly user = inject(UserService);
  private readonly bus = inject(TopicBus);
  private readonly navigation = inject(NavController);
  private isOpening = false;

  /** Ignores further taps until the school is open, because loading its language takes a moment. */
  async open(school: DirectorySchool | SavedSchool): Promise<void> {
    if (this.isOpening) return;
    this.isOpening = true;
    try {
      await this.schools.switchSchool(school);
      this.bus.publish('load:menu');
      if (this.user.getAccessToken())
        await this.navigation.navigateRoot('/tabs', { replaceUrl: true });
      else await this.navigation.navigateForward('/tutorial', { state: { school } });
    } finally {
      this.isOpening = false;
    }
  }
}
