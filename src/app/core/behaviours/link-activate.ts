import {
  Component,
  computed,
  Directive,
  effect,
  inject,
  input,
  TemplateRef,
  ViewContainerRef,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { informationCircle } from 'ionicons/icons';
import { PersistentStore } from '../store/persistent-store';
import { DashboardLink } from '../store/stored';

/** Says below a dimmed entry why it is switched off. */
@Component({
  selector: 'diactivation-reason',
  imports: [IonIcon],
  template: '<ion-icon [icon]="icon" aria-hidden="true" /><p>{{ reason() }}</p>',
  host: { '[style.margin-bottom]': 'marginBottom()' },
  styles: `
    :host {
      display: flex;
      gap: var(--space-xs);
      padding: var(--space-xs) var(--space-l) 0;
      font-size: var(--text-s);
      color: var(--ion-color-danger);
    }
    ion-icon {
      flex: none;
      margin-block-start: 0.2em;
    }
    p {
      margin: 0;
    }
  `,
})
export class DiactivationReason {
  readonly reason = input<string>();
  readonly marginBottom = input<string>();
  readonly icon = informationCircle;
}

/**
 * Shows a way into a feature, dims it with the server's reason, or leaves it out:
 * `*linkActivate="links.fees"` for an entry at hand, `*linkActivate="'attendances'"` for a stored one.
 * With `showToast: true` a switched-off entry is only dimmed.
 */
@Directive({ selector: '[linkActivate]' })
export class LinkActivate {
  readonly linkActivate = input.required<DashboardLink | string | null | undefined>();
  readonly linkActivateShowToast = input(false);
  private readonly template = inject(TemplateRef);
  private readonly place = inject(ViewContainerRef);
  private readonly store = inject(PersistentStore);

  private readonly link = computed(
    () => {
      const link = this.linkActivate();
      if (typeof link !== 'string') return link;
      // They come with home, which may be slower than the user.
      const links = this.store.watch('links');
      return links ? links[link] : { access: false };
    },
    // A record that comes anew with the same contents must not draw its host anew.
    { equal: (one, other) => JSON.stringify(one) === JSON.stringify(other) },
  );

  constructor() {
    effect(() => this.checkLink(this.link()));
  }

  private checkLink(link: DashboardLink | null | undefined): void {
    this.place.clear();
    if (link?.access === false) return;
    const view = this.place.createEmbeddedView(this.template);
    if (link?.enabled !== false) return;

    const host = view.rootNodes.find((node) => node instanceof HTMLElement)!;
    host.inert = true;
    host.style.filter = 'opacity(0.5)';
    if (this.linkActivateShowToast()) return;
    const reason = this.place.createComponent(DiactivationReason);
    reason.setInput('reason', link.disabledReason);
    reason.setInput('marginBottom', host.style.marginBottom || '16px');
    host.style.marginBottom = '0';
  }
}
