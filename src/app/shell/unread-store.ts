import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { lockClosedOutline } from 'ionicons/icons';
import { PersistentStore } from '../core/store/persistent-store';
import { Language } from '../core/texts/language';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { EmptyState } from '../core/ui/empty-state';

/** Replaces the first screen while the phone doesn't let the app read its store. */
@Component({
  selector: 'unread-store',
  imports: [EmptyState, IonButton, TranslatorPipe],
  template: `
    <empty-state role="status" [icon]="icon" [message]="'unread_store.locked' | translator">
      <p>{{ 'unread_store.wait' | translator }}</p>
      <ion-button fill="outline" (click)="store.leaveUnread()">
        {{ 'unread_store.sign_in' | translator }}
      </ion-button>
    </empty-state>
  `,
  styles: `
    :host {
      position: absolute;
      inset: 0;
      overflow: auto;
    }
  `,
})
export class UnreadStore {
  readonly store = inject(PersistentStore);
  readonly icon = lockClosedOutline;

  constructor() {
    void inject(Language).applyLast();
    // The bar and cards of `index.template.html` cover this text, and would stay until a page opens.
    document.getElementById('first-picture')?.remove();
  }
}
