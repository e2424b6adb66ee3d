import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonIcon } from '@ionic/angular/ion-icon';
import { UserPicture } from '../core/ui/user-picture';

/**
 * A person or a broadcast in a list: a picture or an icon, the name, and a text below it. The content of the
 * element comes last, in small letters. If the user can tap the row, put it into a button or an `ion-item`:
 * `<person-row [photo]="photo" [name]="name" [text]="subject" [unread]="2">student · an hour ago</person-row>`
 * With `--person-text: nowrap`, a long text is cut off after one line.
 */
@Component({
  selector: 'person-row',
  imports: [IonBadge, IonIcon, UserPicture],
  template: `
    @if (icon(); as icon) {
      <ion-icon [icon]="icon" aria-hidden="true" />
    } @else {
      <user-picture [photo]="photo()" [name]="name()" />
    }
    <span class="texts">
      <span class="name">{{ name() }}</span>
      @if (text(); as text) {
        <span class="text" dir="auto">{{ text }}</span>
      }
      <small><ng-content /></small>
    </span>
    @if (unread()) {
      <ion-badge color="warning">{{ unread() }}</ion-badge>
    }
  `,
  host: { '[class.unread]': '!!unread()' },
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-m);
      width: 100%;
      min-height: 56px;
      padding-block: var(--space-s);
      line-height: 1.35;
      text-align: start;
    }
    user-picture {
      --size: 40px;
    }
    ion-icon {
      flex: none;
      padding: 10px;
      border-radius: 50%;
      font-size: 20px;
      color: var(--ion-color-primary);
      background: var(--tint);
    }
    .texts {
      flex: 1;
      display: grid;
      min-width: 0;
    }
    .texts > * {
      unicode-bidi: plaintext;
      text-align: -webkit-match-parent;
      text-align: match-parent;
      overflow-wrap: anywhere;
    }
    .text {
      overflow: hidden;
      white-space: var(--person-text, normal);
      text-overflow: ellipsis;
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
    small {
      font-size: var(--text-xs);
      color: var(--text-quiet);
    }
    small:empty {
      display: none;
    }
    :host(.unread) :is(.name, .text) {
      font-weight: 650;
      color: var(--ink);
    }
    ion-badge {
      flex: none;
    }
  `,
})
export class PersonRow {
  readonly name = input('', { transform: (name?: string | null) => name ?? '' });
  readonly photo = input<string | null>();
  /** An icon to show instead of the picture. */
  readonly icon = input<string>();
  readonly text = input<string | null>();
  /** The number of unread messages. */
  readonly unread = input<number | null>();
}
