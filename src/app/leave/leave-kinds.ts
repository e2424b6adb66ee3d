import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { CommonService } from '../core/feedback/common.service';

/** Lets the employee choose half a day, one day or several days, and opens the application form. */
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
