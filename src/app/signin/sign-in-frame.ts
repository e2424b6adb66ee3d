/*
 * Draws the frame around the content of a sign-in page and keeps the school's name and pictures in
 * it up to date. The school is read from the store at the start and again after each `school:load`
 * message, because the store's values aren't signals. The keyboard's state controls two things:
 * the footer with the contact link gives way to it, and the scrolling of the page is off while it
 * is open. The styles apply without encapsulation, so they also reach the content that a page
 * projects into the frame.
 */
import {
  booleanAttribute,
  Component,
  effect,
  inject,
  input,
  ViewEncapsulation,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { map, startWith } from 'rxjs';
import { TopicBus } from '../core/bus/topic-bus';
import { Keyboard } from '../core/platform/keyboard';
import { AppSettings } from '../core/settings/app-settings';
import { PersistentStore } from '../core/store/persistent-store';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { PageBanner } from '../core/ui/page-banner';
import { PageHeader } from '../core/ui/page-header';
import { SchoolLogo } from '../core/ui/school-logo';

/**
 * The common parts of the sign-in pages: the top bar, and the school's name and logo. `cover` adds the
 * school's picture, and `contact` adds a link to its office.
 * `<sign-in-frame [heading]="'login.title' | translator" contact>…<p class="or">Or</p>…</sign-in-frame>`
 */
@Component({
  selector: 'sign-in-frame',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    IonRouterLink,
    PageBanner,
    PageHeader,
    RouterLink,
    SchoolLogo,
    TranslatorPipe,
  ],
  template: `
    <page-header [heading]="heading()" [leave]="leave()" backTo="/tutorial" />
    <ion-content>
      <page-banner [cover]="cover() ? school()?.cover : null">
        <img [schoolLogo]="school()?.logo" alt="" />
        <h1>{{ school()?.name }}</h1>
      </page-banner>
      <section><ng-content /></section>
    </ion-content>
    @if (contact() && !keyboard.visible()) {
      <ion-footer>
        <ion-button fill="clear" expand="block" routerLink="/contact-admin">
          {{ 'login.contact_admin' | translator }}
        </ion-button>
      </ion-footer>
    }
  `,
  encapsulation: ViewEncapsulation.None,
  styles: `
    sign-in-frame {
      display: contents;
    }
    /* A low banner leaves enough space for the form and the keyboard. */
    sign-in-frame page-banner.covered {
      --band: 120px;
      --portrait: 88px;
    }
    sign-in-frame section {
      max-width: 440px;
      margin-inline: auto;
      padding: var(--space-s) var(--space-l) var(--space-l);
    }
    sign-in-frame ion-button {
      white-space: normal;
      line-height: 1.4;
    }
    sign-in-frame .or {
      display: flex;
      align-items: center;
      gap: var(--space-m);
      margin-block: var(--space-m);
      color: var(--text-quiet);
      font-size: var(--text-s);
    }
    sign-in-frame .or::before,
    sign-in-frame .or::after {
      content: '';
      flex: 1;
      border-top: 1px solid var(--line);
    }
  `,
})
export class SignInFrame {
  private readonly store = inject(PersistentStore);
  readonly keyboard = inject(Keyboard);

  readonly heading = input.required<string>();
  /**
   * Passed on to the page header unchanged. It is optional, and is undefined if the page has no
   * action of its own for leaving.
   */
  readonly leave = input<() => void>();
  /**
   * `booleanAttribute` lets a page write the bare attribute: `cover` arrives as an empty string
   * and becomes true, while the text "false" becomes false.
   */
  readonly cover = input(false, { transform: booleanAttribute });
  readonly contact = input(false, { transform: booleanAttribute });

  /**
   * `startWith` triggers the first read at once, while the fields are being set, so `store` must
   * be declared above. Without it, the banner would have no name or logo until the next
   * `school:load`.
   */
  readonly school = toSignal(
    inject(TopicBus)
      .on('school:load')
      .pipe(
        startWith(undefined),
        map(() => this.readSchool()),
      ),
  );

  constructor() {
    // The page makes room for the keyboard itself. If iOS scrolls the page, too, the top bar disappears.
    effect((onCleanup) => {
      // Reading the signal here makes the effect run again whenever the keyboard opens or closes.
      // While it is closed there is nothing to undo, so no cleanup is registered.
      if (!this.keyboard.visible()) return;
      void this.keyboard.setScroll(false);
      // Angular runs the cleanup before the next run of the effect and when the component is
      // destroyed. Scrolling therefore comes back even if the user leaves the page with the
      // keyboard open.
      onCleanup(() => void this.keyboard.setScroll(true));
    });
  }

  /**
   * `||` makes an empty name or logo fall back to the app's own setting, just like a missing one.
   * The cover has no fallback.
   */
  private readSchool(): { name?: string; logo?: string; cover?: string } {
    return {
      name: this.store.get('SCHOOL_NAME') || AppSettings.SCHOOL_NAME,
      logo: this.store.get('logo_profile_url') || AppSettings.SCHOOL_LOGO,
      cover: this.store.get('cover_url'),
    };
  }
}
