import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TopicBus } from '../core/bus/topic-bus';
import { CommonService } from '../core/feedback/common.service';
import { isSet } from '../core/http/reply';
import { Id, Model, sameId } from '../core/models/model';
import { MultiSchoolService } from '../core/school/multi-school.service';
import { PersistentStore } from '../core/store/persistent-store';
import { Account, accountsOf, Login } from '../core/user/accounts';
import { TokenRecord } from '../core/user/auth.service';
import { tokenText } from '../core/user/token-text';
import { UserService } from '../core/user/user.service';

/** The last step of every sign-in: stores the accounts and opens the app. */
@Service()
export class SignIn {
  private readonly store = inject(PersistentStore);
  private readonly user = inject(UserService);
  private readonly schools = inject(MultiSchoolService);
  private readonly bus = inject(TopicBus);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);

  /**
   * Signs in with the first account of the records, and opens the app. If the records contain no account,
   * stores nothing and shows an error.
   */
  async enter(records: TokenRecord[], byPassword = false): Promise<void> {
    const logins = records.map((record) => new StoredLogin(record));
    // The record of a guardian without children contains no account, but another record may contain one.
    const login = logins.find((login) => accountsOf([login]).length);
    if (!login) return this.common.presentToast('toast.login_failed', 3000);

    const [account] = accountsOf([login]);
    const { role, id, token, userId } = account;
    this.store.replaceUnread();
    this.user.setUsername(login.username);
    this.user.setRole(role);
    this.user.passwordResetRequired(login.passwordResetRequired);
    this.user.setMasterUserId(userId);
    // Employees who sign in with a password can't change to another account.
    const hasOneAccount = byPassword && role !== 'guardian' && role !== 'student';
    this.storeLogins(hasOneAccount ? [] : logins);
    this.user.setUser(account);
    this.user.setUserId(id);
    this.user.setAccessToken(tokenText(role, token, id, byPassword));

    const resets = isSet(login.passwordResetRequired);
    await this.navigation.navigateRoot(resets ? '/change-password' : '/tabs', { replaceUrl: true });
  }

  /** Replaces the account's token after a change of password. Keeps a guardian's chosen child, if possible. */
  renew(token: NewToken): void {
    const userId = this.user.getMasterUserId()!;
    const id = this.user.getUserId()!;
    const renewed = new StoredLogin({ ...token, user_id: userId, username: '' });
    const children = token.role === 'guardian' ? accountsOf([renewed]) : [];
    const account =
      children.length && !children.some((child) => sameId(child.id, id))
        ? children[0]
        : { ...this.user.getUser<Account>(), id };
    this.user.passwordResetRequired(token.password_reset_required);
    this.user.setAccessToken(tokenText(token.role, token.access_token, account.id));
    this.user.setUser({ ...account, token: token.access_token });
    this.user.setUserId(account.id);
    // The old token isn't valid any more, so a later change of account must not use it.
    this.storeLogins(
      (this.user.getAccessTokens() ?? []).map((login) =>
        login.userId === userId ? { ...login, accessToken: token.access_token } : login,
      ),
    );
    // A later change of school must not use it either.
    this.schools.addLoggedInSchool();
    this.bus.publish('load:menu');
  }

  /** Stores the logins, and the accounts that users can change to in the side menu. */
  private storeLogins(logins: Login[]): void {
    this.user.setAccessTokens(logins);
    this.user.setAccounts(accountsOf(logins));
  }
}

/** The token record in the reply to a change of password. */
type NewToken = Omit<TokenRecord, 'username' | 'user_id'>;

class Profile extends Model {}

/** A token record with the field names that the app stores. */
export class StoredLogin extends Model implements Login {
  declare username: string;
  declare role: string;
  declare userId: Id;
  declare accessToken: string;
  declare passwordResetRequired: unknown;
  declare profile: Login['profile'];

  constructor(record: TokenRecord) {
    super(record, { profile: Profile });
  }
}
