import { Component, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronDown, chevronUp } from 'ionicons/icons';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { MarkWord } from '../../mark-word';
import { ReportRow } from '../class-report';

/** A student in the report of a class; the reason can be folded away. */
@Component({
  selector: 'report-student',
  imports: [IonIcon, MarkWord, TranslatorPipe],
  template: `
    @let student = row();
    <bdi>{{ student.number }}</bdi>
    <span>{{ student.name }}</span>
    <mark-word [type]="student.type" />
    @if (student.reason) {
      <button
        [attr.aria-expanded]="!isCollapsed()"
        [attr.aria-label]="'mark_attendance.reason' | translator"
        (click)="isCollapsed.set(!isCollapsed())"
      >
        <ion-icon [icon]="isCollapsed() ? chevronDown : chevronUp" aria-hidden="true" />
      </button>
      @if (!isCollapsed()) {
        <i>{{ student.reason }}</i>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-xs) var(--space-s);
      min-height: 48px;
      padding-block: var(--space-xs);
      padding-inline: 12px 44px;
      position: relative;
    }
    bdi {
      min-width: 2.2rem;
      font-size: var(--text-s);
      font-variant-numeric: tabular-nums;
      color: var(--text-quiet);
    }
    span {
      flex: 1 1 7rem;
      min-width: 0;
    }
    button {
      position: absolute;
      inset-block-start: 2px;
      inset-inline-end: 0;
      display: grid;
      place-items: center;
      width: var(--touch);
      height: var(--touch);
      font-size: 13px;
      color: var(--text-quiet);
    }
    i {
      flex-basis: 100%;
      font-size: var(--text-s);
      overflow-wrap: anywhere;
      color: var(--text-quiet);
    }
  `,
})
export class ReportStudent {
  readonly row = input.required<ReportRow>();
  readonly isCollapsed = signal(false);
  readonly chevronDown = chevronDown;
  readonly chevronUp = chevronUp;
}
