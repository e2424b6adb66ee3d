import { inject, Service } from '@angular/core';
import { CommonService } from '../feedback/common.service';
import { Id } from '../models/model';
import { PersistentStore } from '../store/persistent-store';
import { Role, roleOf } from './role';

/** The ids, the role and the token of the signed-in user. */
export interface Session {
  token: string;
  /** Id of the employee, the student, or the guardian's chosen child. */
  userId: Id;
  /** Id of the user who has signed in. For a guardian, this is never a child's id. */
  masterUserId: Id;
  role: Role;
}

/** Checks that a user is signed in: `if (inject(SessionGuard).open()) this.news.restart()`. */
@Service()
export class SessionGuard {
  private readonly store = inject(PersistentStore);
  private readonly common = inject(CommonService);

  /**
   * Returns the session. If the token is missing, shows an alert and returns undefined. A page that needs
   * other parts too adds alerts for them: `open({ userId: 'Account not found' })`.
   */
  open(alerts: Partial<Record<keyof Session, string>> = {}): Session | undefined {
    const session: Partial<Session> = {
      token: this.store.get('accesstoken'),
      userId: this.store.get('userid'),
      masterUserId: this.store.get('master_id'),
      role: roleOf(this.store.get('userrole')),
    };
    const required = { token: 'Session expired', ...alerts };
    const missing = Object.keys(required).find((part) => !session[part as keyof Session]);
    if (!missing) return session as Session;
    void this.common.presentAlert(required[missing as keyof Session]!);
    return undefined;
  }
}
