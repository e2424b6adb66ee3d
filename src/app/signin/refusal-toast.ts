import { FailureRules } from '../core/loading/failures.service';

/** The toast for a refused sign-in (403). The app leaves the page then, so this toast must give the reason. */
export const refusalToast: FailureRules['toast'] = (reason, status) =>
  status === 403 ? reason || 'toast.login_failed' : undefined;
