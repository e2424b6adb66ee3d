import { Component, effect, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { SafeUrlPipe } from '../filters/safe-url.pipe';
import { TranslatorPipe } from '../texts/translator.pipe';

/** After this time, in milliseconds, the user can reload the page. */
const SLOW_AFTER = 20_000;

/**
 * Shows a page of another server inside a page of the app, for example a map or a quiz:
 * `<web-frame [src]="url" [name]="'track.title' | translator" />`. Only screen readers get the name.
 *
 * If the page loads slowly, the user can try again. Until then it stays, because it may already be usable.
 * The page can run scripts, use its cookies and send forms. It can't open windows or replace the app.
 */
@Component({
  selector: 'web-frame',
  imports: [IonButton, IonSpinner, SafeUrlPipe, TranslatorPipe],
  template: `
    @if (!loaded()) {
      <ion-spinner name="crescent" />
      @if (isSlow()) {
        <div class="late">
          <span role="status">{{ 'common.still_loading' | translator }}</span>
          <ion-button fill="clear" (click)="reload(frame)">
            {{ 'common.retry' | translator }}
          </ion-button>
        </div>
      }
    }
    <!-- A frame emits this event also while it has no address yet. -->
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
  /** Only http and https addresses work. For all others, the frame stays empty. */
  readonly src = input.required<string>();
  readonly name = input.required<string>();
  /** Emits when another page opens in the frame, for example after the user has sent a form. */
  readonly followed = output();
  readonly loaded = signal(false);
  protected readonly isSlow = signal(false);

  constructor() {
    effect((onCleanup) => {
      if (!this.src() || this.isSlow()) return;
      const timer = setTimeout(() => this.isSlow.set(true), SLOW_AFTER);
      onCleanup(() => clearTimeout(timer));
    });
  }

  protected reload(frame: HTMLIFrameElement): void {
    this.isSlow.set(false);
    const { src } = frame;
    frame.src = src;
  }
}
