import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { CommonService } from '../feedback/common.service';
import { Outdated, statusOf } from './reply';

export const TRY_AGAIN_LATER = 'toast.error_try_again_later';

export interface FailureRules {
  /**
   * How a closed door (403) leads to the school's landing page: as a new page, in place of this one,
   * or alone. "stay" makes it a failure like any other.
   */
  forbidden?: 'push' | 'replace' | 'root' | 'stay';
  /**
   * Key of the toast for what is neither 403 nor 500; without one, nothing is shown. Only where the
   * page would show no sign of the failure, `load` and `PagedList` have a toast of their own: null
   * keeps them silent.
   */
  otherwise?: string | null;
}

/** The one reaction to failed requests. */
@Service()
export class Failures {
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);

  show(error: unknown, { forbidden = 'root', otherwise }: FailureRules = {}): void {
    if (error instanceof Outdated) return;
    const status = statusOf(error);
    if (status === 403 && forbidden !== 'stay') void this.openLandingPage(forbidden);
    else if (status === 500) void this.common.presentToast(TRY_AGAIN_LATER, 4000);
    else if (otherwise) void this.common.presentToast(otherwise, 4000);
  }

  private openLandingPage(how: 'push' | 'replace' | 'root'): Promise<boolean> {
    if (how === 'root') return this.navigation.navigateRoot('/tutorial', { replaceUrl: true });
    return this.navigation.navigateForward('/tutorial', { replaceUrl: how === 'replace' });
  }
}
