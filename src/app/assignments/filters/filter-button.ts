import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { funnel, funnelOutline } from 'ionicons/icons';
import { Modals } from '../../core/feedback/modals';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { AssignmentFilters } from '../records';
import { Section } from './choices';
import { FilterPage } from './filter.page';

export interface FilterQuestion {
  /** Under which the choices are kept; each page and each of its tabs has its own. */
  key: string;
  sections: Section[];
  /** Whether more than one subject can be chosen. */
  isMultiSelect?: boolean;
}

/** Opens the filter of a page; its funnel is full while one is in force. */
@Component({
  selector: 'filter-button',
  imports: [IonButton, IonIcon, TranslatorPipe],
  template: `
    <ion-button
      [attr.aria-label]="'filter.title' | translator"
      [attr.aria-pressed]="!!filters()"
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
  readonly question = input.required<FilterQuestion>();
  /** In force now. */
  readonly filters = input.required<AssignmentFilters | undefined>();
  /** The user wants these from now on, or none. */
  readonly choose = output<AssignmentFilters | undefined>();
  readonly funnel = funnel;
  readonly funnelOutline = funnelOutline;

  async openFilter(): Promise<void> {
    const answer = await this.modals.ask(FilterPage, this.question());
    if (answer) this.choose.emit(answer === 'clear' ? undefined : answer.filters);
  }
}
