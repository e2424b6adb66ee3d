import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { CommonService } from '../core/feedback/common.service';

/** Asks whether half a day, a day or several are wanted, and opens the application. */
@Service()
export class LeaveKinds {
  private readonly navigation = inject(NavController);
  private readonly common = inject(CommonService);

  async apply(): Promise<void> {
    const kind = await this.common.offer({
      header: 'my_leave.action_sheet_title',
      options: [
        { value: 'half', name: 'button.half_day' },
        { value: 'full', name: 'button.full_day' },
        { value: 'multiple', name: 'button.multiple_days' },
      ],
    });
    if (kind) await this.navigation.navigateForward(['/apply-leave', kind]);
  }
}
