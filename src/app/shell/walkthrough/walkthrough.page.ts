import { afterRenderEffect, Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { checkmarkCircle, chevronBackOutline, chevronForwardOutline } from 'ionicons/icons';
import { AppSettings } from '../../core/settings/app-settings';
import { Language } from '../../core/texts/language';
import { SwitchLanguage } from '../../core/texts/switch-language';
import { TranslatorPipe } from '../../core/texts/translator.pipe';

addIcons({ checkmarkCircle, chevronBackOutline, chevronForwardOutline });

const forRole = (key: string, picture: string) => ({
  picture,
  header: `${key}.header`,
  lines: ['subtitle_one', 'subtitle_two', 'subtitle_three'].map((line) => `${key}.${line}`),
});

/** The welcome slides, before the user has chosen a school. */
@Component({
  selector: 'page-walkthrough',
  imports: [IonButton, IonContent, IonFooter, IonIcon, SwitchLanguage, TranslatorPipe],
  templateUrl: './walkthrough.page.html',
  styleUrl: './walkthrough.page.css',
})
export class WalkthroughPage {
  private readonly navigation = inject(NavController);
  private readonly language = inject(Language);
  private readonly slides = viewChild.required<ElementRef<HTMLElement>>('slides');

  readonly appName = AppSettings.APP_NAME;
  readonly roles = [
    forRole('walkthrough.slide_two', './assets/icon/Slide2-01.svg'),
    forRole('walkthrough.slide_three', './assets/icon/slide3-02.svg'),
    forRole('walkthrough.slide_four', './assets/icon/slide4-03.svg'),
  ];
  readonly last = this.roles.length + 1;
  readonly all = Array.from({ length: this.last + 1 }, (_, index) => index);
  readonly active = signal(0);

  constructor() {
    // When the direction of the text changes, iPhones show the last slide in place of the first one.
    afterRenderEffect(() => {
      this.language.currentLangLocale();
      this.slides().nativeElement.scrollTo({ left: 0 });
    });
  }

  readActive(): void {
    const { scrollLeft, clientWidth } = this.slides().nativeElement;
    // In right-to-left languages, `scrollLeft` is negative.
    this.active.set(Math.round(Math.abs(scrollLeft) / clientWidth));
  }

  show(index: number): void {
    this.slides().nativeElement.children[index].scrollIntoView({
      behavior: 'smooth',
      block: 'nearest',
      inline: 'start',
    });
  }

  start(): void {
    void this.navigation.navigateForward('/school-search');
  }
}

const WalkthroughPageModule: Routes = [{ path: '', component: WalkthroughPage }];

export default WalkthroughPageModule;
