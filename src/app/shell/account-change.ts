import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TopicBus } from '../core/bus/topic-bus';
import { AppSettings } from '../core/settings/app-settings';
import { Account } from '../core/user/accounts';
import { tokenText } from '../core/user/token-text';
import { UserService } from '../core/user/user.service';
import { HomeTab } from '../core/user/home-tab';

/** Changes to another account, or signs out. No page keeps data of the previous account. */
@Service()
export class AccountChange {
  private readonly user = inject(UserService);
  private readonly bus = inject(TopicBus);
  private readonly homeTab = inject(HomeTab);
  private readonly navigation = inject(NavController);

  async swapTo(account: Account): Promise<void> {
    const { id, role, token, userId } = account;
    this.user.setRole(role);
    this.user.setUserId(id);
    this.user.setAccessToken(tokenText(role, token, id));
    this.user.setUser(account);
    this.user.setMasterUserId(userId);
    this.bus.publish('home_reload');
    await this.homeTab.open();
  }

  async signOut(): Promise<void> {
    this.user.logout();
    const address = AppSettings.MULTI_SCHOOL_MODE ? '/schools-list' : '/tutorial';
    await this.navigation.navigateRoot(address, { replaceUrl: true });
  }
}
