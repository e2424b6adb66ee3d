import { booleanAttribute, Directive, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { SchoolDetails } from '../school/school-details';
import { Locale, SchoolService } from '../school/school.service';
import { AppSettings } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';
import { HomeTab } from '../user/home-tab';
import { Language } from './language';

/** Pages on which users choose a school. After a change of language, signed-in users stay there. */
const SCHOOL_CHOICE_PAGES = ['/school-login', '/schools-list', '/walkthrough'];

/** Lets the user choose the app's language with a tap on the element: `<button switchLanguage>`. */
@Directive({ selector: '[switchLanguage]', host: { '(click)': 'open()' } })
export class SwitchLanguage {
  private readonly language = inject(Language);
  private readonly school = inject(SchoolService);
  private readonly schoolDetails = inject(SchoolDetails);
  private readonly store = inject(PersistentStore);
  private readonly common = inject(CommonService);
  private readonly homeTab = inject(HomeTab);
  private readonly router = inject(Router);
  private isOpening = false;
  private setTapped!: () => void;
  private readonly firstTap = new Promise<void>((resolve) => (this.setTapped = resolve));

  /** Also opens the choice without a tap, but only once on each phone. */
  readonly offerOnce = input(false, { transform: booleanAttribute });

  async ngOnInit(): Promise<void> {
    if (!this.offerOnce() || this.store.get('first_launch_lang_dialog_shown')) return;
    this.store.set('first_launch_lang_dialog_shown', true);
    await this.open(false);
  }

  async open(tapped = true): Promise<void> {
    if (tapped) this.setTapped();
    if (!AppSettings.INAPP_LANGUAGE_SWITCHING || this.isOpening) return;
    this.isOpening = true;
    const page = this.router.url;
    /** Whether the user has left the page while the languages load. The offline page doesn't count. */
    const isLeft = () => {
      const next = this.router.currentNavigation()?.extractedUrl;
      return ![page, '/errors'].includes(String(next ?? this.router.url));
    };
    try {
      const request = this.school.getLocales();
      const locales = await firstValueFrom(
        tapped ? request.pipe(this.common.whileLoading('loading')) : request,
      );
      // On a new phone, the school's language is unknown until its details are loaded. The choice would
      // select English. If the user taps meanwhile, it opens at once.
      if (!tapped) await Promise.race([this.schoolDetails.settled, this.firstTap]);
      if (locales.length > 1) await this.offer(locales, isLeft);
      else if (tapped) await this.common.presentToast('dialog.no_other_languages', 2000);
    } catch {
      if (tapped) await this.common.presentToast('common.load_failed', 4000);
    } finally {
      this.isOpening = false;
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
    // All pages change their language by themselves, but signed-in users go back to home.
    const stays = AppSettings.MULTI_SCHOOL_MODE && SCHOOL_CHOICE_PAGES.includes(this.router.url);
    const opensHome = !stays && !!this.store.get('accesstoken');
    if (opensHome && !(await this.common.mayDiscard())) return;
    this.school.setSchool('user_preferred_locale', code);
    await this.language.apply();
    if (opensHome) await this.homeTab.open();
  }
}
