import { Component, input, linkedSignal } from '@angular/core';

/**
 * A small picture that loads when the user scrolls near it. Until then, and if it fails, a placeholder of the same
 * size shows.
 */
@Component({
  selector: 'photo-box',
  template: `
    @if (src() && !failed()) {
      <img [src]="src()" alt="" loading="lazy" decoding="async" (error)="failed.set(true)" />
    }
  `,
  styles: `
    :host {
      display: block;
      aspect-ratio: 1;
      overflow: hidden;
      border-radius: var(--radius-s);
      background: url('/assets/img/background.png') center / cover;
    }
    :host-context([color-theme='dark']) {
      background-image: url('/assets/img/background-dark.png');
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class PhotoBox {
  readonly src = input<string>();
  readonly failed = linkedSignal({ source: this.src, computation: () => false });
}
