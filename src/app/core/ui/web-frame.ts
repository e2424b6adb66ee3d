import { Component, effect, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { SafeUrlPipe } from '../filters/safe-url.pipe';
import { TranslatorPipe } from '../texts/translator.pipe';

/** How long a page may take before the user hears of it. */
const PATIENCE = 20_000;

/**
 * A page of another server within one of ours, as large as its place: the bus on its map, a quiz.
 * `<web-frame [src]="url" [name]="'track.title' | translator" />`; the name is for screen readers.
 * One that takes long can be tried again, but stays: it may be in use already, or still come.
 * It may run scripts, know its user and send forms, but neither open windows nor take the app's place.
 */
@Component({
  selector: 'web-frame',
  imports: [IonButton, IonSpinner, SafeUrlPipe, TranslatorPipe],
  template: `
    @if (!loaded()) {
      <ion-spinner name="crescent" />
      @if (isLate()) {
        <div class="late">
          <span role="status">{{ 'common.still_loading' | translator }}</span>
          <ion-button fill="clear" (click)="load(frame)">
            {{ 'common.retry' | translator }}
          </ion-button>
        </div>
      }
    }
    <!-- A frame without an address yet has loaded too. -->
    <iframe
      #frame
      sandbox="allow-scripts allow-same-origin allow-forms"
      [src]="src() | safeUrl"
      [title]="name()"
      (load)="loaded() ? followed.emit() : loaded.set(!!frame.src)"
    ></iframe>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-rows: auto minmax(0, 1fr);
    }
    .late {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      padding-inline: var(--space-m) var(--space-s);
      font-size: var(--text-s);
      background: var(--sunken);
    }
    span {
      flex: 1 1 8rem;
      padding-block: var(--space-s);
    }
    ion-spinner,
    iframe {
      grid-area: 2 / 1;
    }
    ion-spinner {
      place-self: center;
    }
    iframe {
      width: 100%;
      height: 100%;
      border: 0;
    }
  `,
})
export class WebFrame {
  /** A web address; anything else shows nothing. */
  readonly src = input.required<string>();
  readonly name = input.required<string>();
  /** Another page has taken the place of the first one: a form was sent, say. */
  readonly followed = output();
  readonly loaded = signal(false);
  protected readonly isLate = signal(false);

  constructor() {
    effect((onCleanup) => {
      if (!this.src() || this.isLate()) return;
      const waiting = setTimeout(() => this.isLate.set(true), PATIENCE);
      onCleanup(() => clearTimeout(waiting));
    });
  }

  protected load(frame: HTMLIFrameElement): void {
    this.isLate.set(false);
    const { src } = frame;
    frame.src = src;
  }
}
