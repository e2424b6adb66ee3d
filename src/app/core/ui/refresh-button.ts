import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { refresh } from 'ionicons/icons';
import { TranslatorPipe } from '../texts/translator.pipe';

/**
 * A button in the page's header that reloads the page. Its arrow turns while the page loads:
 * `<refresh-button slot="end" [busy]="news.isLoading()" (refresh)="loadPage()" />`
 */
@Component({
  selector: 'refresh-button',
  imports: [IonButton, IonIcon, TranslatorPipe],
  template: `
    <ion-button
      [attr.aria-label]="'common.refresh' | translator"
      [attr.aria-busy]="busy()"
      (click)="refresh.emit()"
    >
      <ion-icon slot="icon-only" [icon]="icon" [class.busy]="busy()" />
    </ion-button>
  `,
  styles: `
    .busy {
      animation: turn 1s linear infinite;
    }
    @keyframes turn {
      to {
        rotate: 1turn;
      }
    }
  `,
})
export class RefreshButton {
  readonly busy = input(false);
  readonly refresh = output();
  readonly icon = refresh;
}
