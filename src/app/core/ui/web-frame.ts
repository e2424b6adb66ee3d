import { Component, input, output, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { SafeUrlPipe } from '../filters/safe-url.pipe';

/**
 * A page of another server within one of ours, as large as its place: the bus on its map, a quiz.
 * `<web-frame [src]="url" [name]="'track.title' | translator" />`; the name is for screen readers.
 * It may run scripts, know its user and send forms, but neither open windows nor take the app's place.
 */
@Component({
  selector: 'web-frame',
  imports: [IonSpinner, SafeUrlPipe],
  template: `
    @if (!loaded()) {
      <ion-spinner name="crescent" />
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
    }
    ion-spinner,
    iframe {
      grid-area: 1 / 1;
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
}
