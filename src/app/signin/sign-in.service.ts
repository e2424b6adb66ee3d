import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TopicBus } from '../core/bus/topic-bus';
import { CommonService } from '../core/feedback/common.service';
import { isSet } from '../core/http/reply';
import { Transformer } from '../core/models/transformer';
import { accountsOf, Login } from '../core/user/accounts';
import { TokenRecord } from '../core/user/auth.service';
import { tokenText } from '../core/user/token-text';
import { Role, UserService } from '../core/user/user.service';

/** The last step of every way in. */
@Service()
export class SignIn {
  private readonly user = inject(UserService);
  private readonly bus = inject(TopicBus);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);

  /**
   * Makes the first account the one in use and opens the app. The phone then holds the whole
   * signed-in state or, when there is nobody to sign in as (a guardian without wards), none of it.
   */
  async enter(records: TokenRecord[], byPassword = false): Promise<void> {
    const logins = records.map(loginOf);
    const [login] = logins;
    const [account] = accountsOf(logins.slice(0, 1));
    if (!account) return this.common.presentToast('toast.login_failed', 3000);

    const { role, id, token, userId } = account;
    this.user.setUsername(login.username);
    this.user.setRole(role as Role);
    this.user.passwordResetRequired(login.passwordResetRequired);
    this.user.setMasterUserId(userId);
    // An employee who signs in by password has no other account to change to.
    const alone = byPassword && role !== 'guardian' && role !== 'student';
    this.user.setAccessTokens(alone ? [] : logins);
    this.user.setUser(account);
    this.user.setUserId(id);
    this.user.setAccessToken(tokenText(role, token, id, byPassword));
    this.bus.publish('user:created', login);
    this.bus.publish('swap:enable', logins);

    const resets = isSet(login.passwordResetRequired);
    await this.navigation.navigateRoot(resets ? '/change-password' : '/tabs', { replaceUrl: true });
  }
}

interface StoredLogin extends Login {
  username: string;
  passwordResetRequired: unknown;
}

const transformer = new Transformer();

/** A token record under the names that the app stores, a guardian's wards included. */
export function loginOf(record: TokenRecord): StoredLogin {
  const login = transformer.fromUnderscoreToCamelCase(record) as unknown as StoredLogin;
  if (Array.isArray(record.profile))
    login.profile = record.profile.map((ward: object) =>
      transformer.fromUnderscoreToCamelCase(ward),
    ) as unknown as Login['profile'];
  return login;
}
