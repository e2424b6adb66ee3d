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

/** The last step of every way in. */
@Service()
export class SignIn {
  private readonly store = inject(PersistentStore);
  private readonly user = inject(UserService);
  private readonly schools = inject(MultiSchoolService);
  private readonly bus = inject(TopicBus);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);

  /**
   * Makes the first account the one in use and opens the app. The phone then holds the whole
   * signed-in state or, when there is nobody to sign in as, none of it.
   */
  async enter(records: TokenRecord[], byPassword = false): Promise<void> {
    const logins = records.map((record) => new StoredLogin(record));
    // A guardian without wards is nobody here, but he may have another login.
    const login = logins.find((one) => accountsOf([one]).length);
    if (!login) return this.common.presentToast('toast.login_failed', 3000);

    const [account] = accountsOf([login]);
    const { role, id, token, userId } = account;
    this.store.replaceUnread();
    this.user.setUsername(login.username);
    this.user.setRole(role);
    this.user.passwordResetRequired(login.passwordResetRequired);
    this.user.setMasterUserId(userId);
    // An employee who signs in by password has no other account to change to.
    const alone = byPassword && role !== 'guardian' && role !== 'student';
    this.keep(alone ? [] : logins);
    this.user.setUser(account);
    this.user.setUserId(id);
    this.user.setAccessToken(tokenText(role, token, id, byPassword));

    const resets = isSet(login.passwordResetRequired);
    await this.navigation.navigateRoot(resets ? '/change-password' : '/tabs', { replaceUrl: true });
  }

  /** Goes on with the token that came with a new password, on behalf of the same ward as before. */
  renew(token: NewToken): void {
    const userId = this.user.getMasterUserId()!;
    const id = this.user.getUserId()!;
    const renewed = new StoredLogin({ ...token, user_id: userId, username: '' });
    const wards = token.role === 'guardian' ? accountsOf([renewed]) : [];
    const account =
      wards.length && !wards.some((ward) => sameId(ward.id, id))
        ? wards[0]
        : { ...this.user.getUser<Account>(), id };
    this.user.passwordResetRequired(token.password_reset_required);
    this.user.setAccessToken(tokenText(token.role, token.access_token, account.id));
    this.user.setUser({ ...account, token: token.access_token });
    this.user.setUserId(account.id);
    // The former token is dead; a later change of account must not bring it back.
    this.keep(
      (this.user.getAccessTokens() ?? []).map((login) =>
        login.userId === userId ? { ...login, accessToken: token.access_token } : login,
      ),
    );
    // Nor must a change of school.
    this.schools.addLoggedInSchool();
    this.bus.publish('load:menu');
  }

  /** The logins, and whom the side menu can change to with them. */
  private keep(logins: Login[]): void {
    this.user.setAccessTokens(logins);
    this.user.setAccounts(accountsOf(logins));
  }
}

/** What a change of password answers with. */
type NewToken = Omit<TokenRecord, 'username' | 'user_id'>;

class Profile extends Model {}

/** A token record under the names that the app stores. */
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
