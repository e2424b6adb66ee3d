import { Component, computed, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronDown, chevronUp } from 'ionicons/icons';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { AttendanceType } from '../../attendance';
import { MarkWord } from '../../mark-word';
import { ReportRow } from '../class-report';

/** A student in the report of a class. The user can collapse the reason. */
@Component({
  selector: 'report-student',
  imports: [IonIcon, MarkWord, TranslatorPipe],
  template: `
    @let student = row();
    <bdi>{{ student.number }}</bdi>
    <span>{{ student.name }}</span>
    @if (hasStatus()) {
      <mark-word [type]="student.type" />
    }
    @if (student.reason) {
      <button
        [attr.aria-expanded]="!isCollapsed()"
        [attr.aria-label]="'mark_attendance.reason' | translator"
        (click)="isCollapsed.set(!isCollapsed())"
      >
        <ion-icon [icon]="isCollapsed() ? chevronDown : chevronUp" aria-hidden="true" />
      </button>
      @if (!isCollapsed()) {
        <i dir="auto">{{ student.reason }}</i>
      }
    }
  `,
  styleUrl: './report-student.css',
})
export class ReportStudent {
  readonly row = input.required<ReportRow>();
  /** Only the usual types show a status, not those that a school has added. */
  readonly hasStatus = computed(() =>
    Object.values<string>(AttendanceType).includes(this.row().type),
  );
  readonly isCollapsed = signal(false);
  readonly chevronDown = chevronDown;
  readonly chevronUp = chevronUp;
}
