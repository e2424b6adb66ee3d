import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronForward } from 'ionicons/icons';
import { LumoraLink } from '../../core/partner/lumora-link';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { PageHeader } from '../../core/ui/page-header';

/** Links to the partner's learning service. */
@Component({
  selector: 'page-lumora-solutions',
  imports: [IonCard, IonContent, IonIcon, LumoraLink, PageHeader, TranslatorPipe],
  template: `
    <page-header menu [heading]="'home.lumora' | translator" />
    <ion-content>
      @for (entry of entries; track entry.label) {
        <ion-card button [lumora-link]="{ Action: entry.action }">
          <svg viewBox="0 0 24 24" aria-hidden="true"><path [attr.d]="entry.drawing" /></svg>
          <h2>{{ entry.label | translator }}</h2>
          <ion-icon [icon]="chevronForward" flipRtl aria-hidden="true" />
        </ion-card>
      }
    </ion-content>
  `,
  styles: `
    ion-card::part(native) {
      display: flex;
      align-items: center;
      gap: var(--space-m);
      padding: var(--space-m);
    }
    svg {
      flex: none;
      width: 40px;
      fill: none;
      stroke: var(--ion-color-primary);
      stroke-width: 1.5;
      stroke-linecap: round;
      stroke-linejoin: round;
    }
    h2 {
      flex: 1;
      margin: 0;
    }
    ion-icon {
      color: var(--text-quiet);
    }
  `,
})
export class LumoraSolutionsPage {
  readonly chevronForward = chevronForward;
  readonly entries = [
    {
      label: 'home.3d',
      action: 'experience',
      drawing: 'M12 2.5 20.5 7v10L12 21.5 3.5 17V7zM3.5 7 12 11.8 20.5 7M12 11.8v9.7',
    },
    {
      label: 'home.classes',
      action: 'LumoraLive',
      drawing:
        'M3 3h18v9.5H3zM7 6.5h6M7 9.2h3.5M6 15.2a1.2 1.2 0 1 0 .01 0M12 15.2a1.2 1.2 0 1 0 .01 0M18 15.2a1.2 1.2 0 1 0 .01 0M3.8 21.5a2.2 2.2 0 0 1 4.4 0M9.8 21.5a2.2 2.2 0 0 1 4.4 0M15.8 21.5a2.2 2.2 0 0 1 4.4 0',
    },
    {
      label: 'home.seekhelp',
      action: 'SeekHelp',
      drawing:
        'M8 21.5v-3.4c-2.8-1.2-4.5-3.8-4.5-7A7.9 7.9 0 0 1 11.4 3c4.2 0 7.4 2.9 7.7 7l1.9 3.6-2 .9v2.3c0 1-.8 1.7-1.7 1.7H15v3M9.3 8.7a2.2 2.2 0 1 1 3.4 1.9c-.8.5-1.2 1-1.2 1.9M11.5 15v.1',
    },
  ];
}

const LumoraSolutionsPageModule: Routes = [{ path: '', component: LumoraSolutionsPage }];

export default LumoraSolutionsPageModule;
