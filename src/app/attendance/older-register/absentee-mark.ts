import { Component, computed, input, model } from '@angular/core';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { UserPicture } from '../../core/ui/user-picture';
import { AttendanceType } from '../attendance';
import { AbsenceDetails } from '../marking/mark-attendance/absence-details';
import { StudentName } from '../student-name';
import { AbsenteeRow, isAbsent, toggled } from './absentees';

/** A student with a button that marks them as absent or present. */
@Component({
  selector: 'absentee-mark',
  imports: [AbsenceDetails, StudentName, TranslatorPipe, UserPicture],
  host: { '[class.absent]': 'isAbsent()' },
  template: `
    @let student = row();
    <button
      type="button"
      [disabled]="!student.isEligible"
      [attr.aria-pressed]="isAbsent()"
      [attr.aria-label]="('mark_attendance.absent' | translator) + ', ' + student.name"
      (click)="row.set(toggled(student))"
    >
      {{
        student.isEligible ? (isAbsent() ? ('students_list.absent_letter' | translator) : '+') : '!'
      }}
    </button>
    <user-picture [photo]="student.photo" [name]="student.name" />
    <student-name [student]="student" />
    @if (!student.isEligible) {
      <p>{{ 'students_list.not_eligible' | translator }}</p>
    } @else if (student.type === ABSENT) {
      <absence-details [(data)]="row" [hasHalves]="hasHalves()" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-xs) 12px;
      padding: var(--space-s) 12px;
    }
    button {
      display: grid;
      place-items: center;
      width: max(var(--touch), 2rem);
      aspect-ratio: 1;
      padding: 0;
      border-radius: 50%;
      font-size: var(--text-l);
      line-height: 1;
      font-weight: 700;
      background: var(--sunken);
    }
    :host(.absent) button {
      color: var(--ion-color-danger-contrast);
      background: var(--ion-color-danger);
    }
    :host(.absent) student-name {
      color: var(--ion-color-danger);
    }
    p {
      flex-basis: 100%;
      margin: 0;
      font-size: var(--text-s);
      color: var(--ion-color-danger);
    }
  `,
})
export class AbsenteeMark {
  readonly row = model.required<AbsenteeRow>();
  readonly hasHalves = input(false);
  readonly isAbsent = computed(() => isAbsent(this.row()));
  readonly ABSENT = AttendanceType.ABSENT;
  readonly toggled = toggled;
}
