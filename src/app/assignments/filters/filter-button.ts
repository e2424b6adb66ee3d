import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { funnel, funnelOutline } from 'ionicons/icons';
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
  providers: [ModalController],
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
  private readonly modals = inject(ModalController);
  readonly question = input.required<FilterQuestion>();
  /** In force now. */
  readonly filters = input.required<AssignmentFilters | undefined>();
  /** The user wants these from now on, or none. */
  readonly choose = output<AssignmentFilters | undefined>();
  readonly funnel = funnel;
  readonly funnelOutline = funnelOutline;

  async openFilter(): Promise<void> {
    const componentProps = { ...this.question() };
    const modal = await this.modals.create({ component: FilterPage, componentProps });
    await modal.present();
    const { data } = await modal.onDidDismiss<{ filters: AssignmentFilters } | 'clear'>();
    if (data) this.choose.emit(data === 'clear' ? undefined : data.filters);
  }
}
