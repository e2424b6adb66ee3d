import { Component, computed, input, linkedSignal } from '@angular/core';

const COLOURS = [
  '--ion-color-primary',
  '--kind-other',
  '--kind-holidays',
  '--kind-exams',
  '--ion-color-tertiary',
];

/**
 * A person's photo in a circle: `<user-picture [photo]="url" [name]="fullName" />`. Without a photo, it shows the
 * person's initials, in a colour that depends on the name.
 */
@Component({
  selector: 'user-picture',
  host: { '[style.--colour]': 'colour()' },
  template: `
    @if (photo() && !failed()) {
      <img [src]="photo()" alt="" (error)="failed.set(true)" />
    } @else {
      <span aria-hidden="true">{{ initials() }}</span>
    }
  `,
  styles: `
    :host {
      display: inline-grid;
      place-items: center;
      flex: none;
      width: var(--size, 44px);
      height: var(--size, 44px);
      border-radius: 50%;
      overflow: hidden;
      color: var(--colour);
      background: color-mix(in srgb, var(--colour) 16%, var(--surface));
      font-size: calc(var(--size, 44px) * 0.38);
      font-weight: 650;
      line-height: 1;
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class UserPicture {
  readonly photo = input<string | null>();
  /** Some servers send a name as a number if it has only digits. */
  readonly name = input('', { transform: (name?: string | number | null) => String(name ?? '') });
  readonly failed = linkedSignal({ source: this.photo, computation: () => false });
  readonly initials = computed(() => initialsOf(this.name()));
  readonly colour = computed(() => {
    const letters = [...this.name()];
    const sum = letters.reduce((total, letter) => total + letter.charCodeAt(0), 0);
    return `var(${COLOURS[sum % COLOURS.length]})`;
  });
}

/** The first letters of the first and the last word. In Arabic only one letter, because two would be joined. */
export function initialsOf(name: string): string {
  const words = name.match(/\p{L}[\p{L}\p{M}]*/gu) ?? [];
  const letters = [words[0], ...words.slice(1).slice(-1)].map((word) => word?.[0] ?? '');
  return /\p{Script=Arabic}/u.test(letters[0]) ? letters[0] : letters.join('').toUpperCase();
}
