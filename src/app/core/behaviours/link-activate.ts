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

/** The reason why a feature is disabled, below its dimmed element. */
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
 * For an element that opens a feature. Hides the element if the user has no access to the feature. If the
 * feature is disabled, dims the element and shows the server's reason below it. `*linkActivate="links.fees"`
 * takes the link itself, `*linkActivate="'attendances'"` finds it among the links that home has stored. With
 * `showToast: true`, the reason isn't shown.
 */
@Directive({ selector: '[linkActivate]' })
export class LinkActivate {
  readonly linkActivate = input.required<DashboardLink | string | null | undefined>();
  readonly linkActivateShowToast = input(false);
  private readonly template = inject(TemplateRef);
  private readonly viewContainer = inject(ViewContainerRef);
  private readonly store = inject(PersistentStore);

  private readonly link = computed(
    () => {
      const link = this.linkActivate();
      if (typeof link !== 'string') return link;
      // Home stores the links. The user may open another page before home has loaded.
      const links = this.store.watch('links');
      return links ? links[link] : { access: false };
    },
    // Home stores new copies each time it loads. Equal contents must not create the element again.
    { equal: (before, now) => JSON.stringify(before) === JSON.stringify(now) },
  );

  constructor() {
    effect(() => this.checkLink(this.link()));
  }

  private checkLink(link: DashboardLink | null | undefined): void {
    this.viewContainer.clear();
    if (link?.access === false) return;
    const view = this.viewContainer.createEmbeddedView(this.template);
    if (link?.enabled !== false) return;

    const host = view.rootNodes.find((node) => node instanceof HTMLElement)!;
    host.inert = true;
    host.style.filter = 'opacity(0.5)';
    if (this.linkActivateShowToast()) return;
    const reason = this.viewContainer.createComponent(DiactivationReason);
    reason.setInput('reason', link.disabledReason);
    reason.setInput('marginBottom', host.style.marginBottom || '16px');
    host.style.marginBottom = '0';
  }
}
