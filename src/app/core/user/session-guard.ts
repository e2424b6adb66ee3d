import { inject, Service } from '@angular/core';
import { CommonService } from '../feedback/common.service';
import { Id } from '../models/model';
import { PersistentStore } from '../store/persistent-store';
import { Role, roleOf } from './role';

/** Who is signed in, as pages need it for their requests. */
export interface Session {
  token: string;
  /** The current profile: the employee, the student, or the guardian's selected ward. */
  userId: Id;
  /** The login's own user, also while a ward is selected. */
  masterUserId: Id;
  role: Role;
}

@Service()
export class SessionGuard {
  private readonly store = inject(PersistentStore);
  private readonly common = inject(CommonService);

  /**
   * The session, or an alert and nothing when a part of it is missing. Without alerts of the
   * page's own, only the token must be there: `open({ userId: 'Account not found' })`.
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
