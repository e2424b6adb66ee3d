import { booleanAttribute, Directive, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { Locale, SchoolService } from '../school/school.service';
import { AppSettings } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';
import { HomeTab } from '../user/home-tab';
import { Language } from './language';

/** Pages for choosing a school: a signed-in user may be on his way to another one. */
const BETWEEN_SCHOOLS = ['/school-login', '/schools-list', '/walkthrough'];

/** A tap lets the user choose the language of the app. */
@Directive({ selector: '[switchLanguage]', host: { '(click)': 'open()' } })
export class SwitchLanguage {
  private readonly language = inject(Language);
  private readonly school = inject(SchoolService);
  private readonly store = inject(PersistentStore);
  private readonly common = inject(CommonService);
  private readonly homeTab = inject(HomeTab);
  private readonly router = inject(Router);
  private opening = false;

  /** Opens the chooser by itself too, the first time that any page of this phone does so. */
  readonly offerOnce = input(false, { transform: booleanAttribute });

  async ngOnInit(): Promise<void> {
    if (!this.offerOnce() || this.store.get('first_launch_lang_dialog_shown')) return;
    this.store.set('first_launch_lang_dialog_shown', true);
    await this.open(false);
  }

  async open(tapped = true): Promise<void> {
    if (!AppSettings.INAPP_LANGUAGE_SWITCHING || this.opening) return;
    this.opening = true;
    const page = this.router.url;
    /** The next page may open before the languages are here; the offline page only covers this one. */
    const isLeft = () => {
      const next = this.router.currentNavigation()?.extractedUrl;
      return ![page, '/errors'].includes(String(next ?? this.router.url));
    };
    try {
      const asked = this.school.getLocales();
      const locales = await firstValueFrom(
        tapped ? asked.pipe(this.common.whileLoading('loading')) : asked,
      );
      if (locales.length > 1) await this.offer(locales, isLeft);
      else if (tapped) await this.common.presentToast('dialog.no_other_languages', 2000);
    } catch {
      if (tapped) await this.common.presentToast('common.load_failed', 4000);
    } finally {
      this.opening = false;
    }
  }

  private async offer(locales: Locale[], isLeft: () => boolean): Promise<void> {
    if (isLeft()) return;
    const code = await this.common.choose({
      header: 'dialog.select_language',
      options: locales.map(({ name, code }) => ({ value: code, name })),
      value: this.language.currentLangLocale(),
    });
    if (!code) return;
    // Pages follow by themselves; a signed-in user starts over at home all the same.
    const stays = AppSettings.MULTI_SCHOOL_MODE && BETWEEN_SCHOOLS.includes(this.router.url);
    const leadsHome = !stays && !!this.store.get('accesstoken');
    if (leadsHome && !(await this.common.mayDiscard())) return;
    this.school.setSchool('user_preferred_locale', code);
    await this.language.apply();
    if (leadsHome) await this.homeTab.open();
  }
}
