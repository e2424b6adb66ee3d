import { Component, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonListHeader } from '@ionic/angular/ion-list-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { funnel } from 'ionicons/icons';
import { TranslatorPipe } from '../../core/texts/translator.pipe';

export interface SortOption {
  name: string;
  subtext?: string;
  value: number;
}

/**
 * Lets the user choose the order of a list:
 * `<sort-button [options]="orders" [chosen]="0" (optionChange)="sort($event)" />`
 */
@Component({
  selector: 'sort-button',
  imports: [
    IonButton,
    IonIcon,
    IonItem,
    IonListHeader,
    IonPopover,
    IonRadio,
    IonRadioGroup,
    TranslatorPipe,
  ],
  template: `
    <ion-button
      [attr.aria-label]="'student_attendance.sort_by' | translator"
      (click)="presentOptions($event)"
    >
      <ion-icon slot="icon-only" [icon]="funnel" />
    </ion-button>
    <ion-popover
      [isOpen]="!!clickEvent()"
      [event]="clickEvent()"
      (didDismiss)="clickEvent.set(undefined)"
    >
      <ng-template>
        <ion-list-header>
          {{ 'student_attendance.sort_by' | translator }}
        </ion-list-header>
        <ion-radio-group [value]="chosen()" (ionChange)="choose($event.detail.value)">
          @for (option of options(); track option.value) {
            <ion-item lines="none">
              <ion-radio labelPlacement="end" justify="start" [value]="option.value">
                {{ option.name }}
                @if (option.subtext) {
                  <small>{{ option.subtext }}</small>
                }
              </ion-radio>
            </ion-item>
          }
        </ion-radio-group>
      </ng-template>
    </ion-popover>
  `,
  styles: `
    small {
      display: block;
      color: var(--text-quiet);
    }
  `,
})
export class SortButtonComponent {
  readonly options = input.required<SortOption[]>();
  /** The value of the current order. */
  readonly chosen = input<number>();
  readonly optionChange = output<SortOption>();

  readonly clickEvent = signal<Event | undefined>(undefined);
  readonly funnel = funnel;

  presentOptions(event: Event): void {
    this.clickEvent.set(event);
  }

  choose(value: number): void {
    const option = this.options().find((option) => option.value === value);
    if (option) this.optionChange.emit(option);
    this.clickEvent.set(undefined);
  }
}
