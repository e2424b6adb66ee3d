import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { funnel, funnelOutline } from 'ionicons/icons';
import { Modals } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AssignmentFilters } from '../records';
import { Section } from './choices';
import { FilterPage } from './filter.page';

export interface FilterConfig {
  /** The choices are stored under this key. Each page and each tab has its own key. */
  key: string;
  sections: Section[];
  /** The user can choose more than one subject. */
  isMultiSelect?: boolean;
}

/** The button that opens the filter of a page. The icon is filled while a filter is active. */
@Component({
  selector: 'filter-button',
  imports: [IonButton, IonIcon, TranslatorPipe],
  template: `
    <ion-button
      [attr.aria-label]="'filter.title' | translator"
      [attr.aria-pressed]="!!filters()"
      [disabled]="disabled()"
      (click)="openFilter()"
    >
      <ion-icon slot="icon-only" [icon]="filters() ? funnel : funnelOutline" />
    </ion-button>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class FilterButton {
  private readonly modals = inject(Modals);
  readonly config = input.required<FilterConfig>();
  /** The active filters. */
  readonly filters = input.required<AssignmentFilters | undefined>();
  readonly disabled = input(false);
  /** Emits the new filters, or undefined if the user clears them. */
  readonly choose = output<AssignmentFilters | undefined>();
  readonly funnel = funnel;
  readonly funnelOutline = funnelOutline;

  async openFilter(): Promise<void> {
    const answer = await this.modals.ask(FilterPage, this.config());
    if (answer) this.choose.emit(answer === 'clear' ? undefined : answer.filters);
  }
}
