import { FailureRules } from '../core/loading/failures.service';

/** What a refused sign-in (403) says, as it leads away from its page. */
export const refused: FailureRules['toast'] = (reason, status) =>
  status === 403 ? reason || 'toast.login_failed' : undefined;
