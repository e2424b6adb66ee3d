/*
 * Shows a selection status as a checkbox button with three looks, and reports taps. The status
 * comes in through `state`, and `look` derives the icon and the ARIA value from it. A tap doesn't
 * change `state` here; it only emits the next status, so the look stays the same until the parent
 * passes the new status back.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addCircleOutline, checkmarkCircle, checkmarkCircleOutline } from 'ionicons/icons';
import { SelectionStatus } from '../recipient-group';

/**
 * The key `null` is the string 'null', like the status itself, not the value null. ARIA uses
 * 'mixed' for a checkbox that is partly checked.
 */
const LOOKS = {
  null: { icon: addCircleOutline, checked: 'false' },
  partial: { icon: checkmarkCircleOutline, checked: 'mixed' },
  complete: { icon: checkmarkCircle, checked: 'true' },
};

/** Selects a group or a member. If a group is partly selected, a tap deselects all of its members. */
@Component({
  selector: 'multiple-state-checkbox',
  imports: [IonIcon],
  template: `
    <button
      type="button"
      role="checkbox"
      [attr.aria-checked]="look().checked"
      [attr.aria-label]="label()"
      (click)="toggle()"
    >
      <ion-icon [icon]="look().icon" />
    </button>
  `,
  styles: `
    button {
      display: grid;
      place-items: center;
      width: var(--touch);
      height: 100%;
      min-height: 56px;
      font-size: 24px;
      color: var(--text-quiet);
    }
    [aria-checked='true'],
    [aria-checked='mixed'] {
      color: var(--ion-color-primary);
    }
  `,
})
export class MultipleStateCheckboxComponent {
  readonly state = input<SelectionStatus>('null');
  readonly label = input.required<string>();
  readonly stateChange = output<SelectionStatus>();
  protected readonly look = computed(() => LOOKS[this.state()]);

  toggle(): void {
    // From 'null' the next status is 'complete'; from 'partial' or 'complete' it is 'null'. A tap
    // therefore never emits 'partial'.
    this.stateChange.emit(this.state() === 'null' ? 'complete' : 'null');
  }
}
