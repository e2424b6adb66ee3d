import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/**
 * Says that there is nothing to show, with an icon or a picture above. Elements inside show below the message.
 * `<empty-state [message]="…" [icon]="megaphoneOutline" />`, `<empty-state iconPath="assets/icon/icon-exam.svg" />`
 */
@Component({
  selector: 'empty-state',
  imports: [IonIcon],
  template: `
    @if (iconPath(); as path) {
      <img [src]="path" alt="" />
    } @else if (icon(); as icon) {
      <ion-icon [icon]="icon" aria-hidden="true" />
    }
    <h2>{{ message() }}</h2>
    <ng-content />
  `,
  styles: `
    :host {
      display: grid;
      place-content: center;
      justify-items: center;
      gap: var(--space-m);
      min-height: min(500px, 60vh);
      padding: var(--space-l);
      text-align: center;
      color: var(--text-quiet);
    }
    img {
      width: 50px;
      height: 50px;
    }
    ion-icon {
      padding: 20px;
      border-radius: 50%;
      font-size: 40px;
      color: var(--ion-color-primary);
      background: var(--tint);
    }
    h2 {
      margin: 0;
      font-size: var(--text-m);
      font-weight: 500;
    }
  `,
})
export class EmptyState {
  readonly message = input('Empty');
  readonly iconPath = input<string>();
  readonly icon = input<string>();
}
