import { Component, input } from '@angular/core';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { UserPicture } from '../core/ui/user-picture';
import { EmployeeLeave } from './leave';

/** The applicant's photo, name and department. Content inside the element comes after them. */
@Component({
  selector: 'leave-applicant',
  imports: [TranslatorPipe, UserPicture],
  template: `
    <user-picture [photo]="leave().profilePhoto" [name]="leave().employeeName" />
    <div>
      <b>{{ leave().employeeName }}</b>
      @if (leave().departmentName; as value) {
        <p>{{ 'leave_requests.department' | translator: { value } }}</p>
      }
    </div>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--space-s) 12px;
    }
    div {
      flex: 1 1 8rem;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    p {
      margin: 0;
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
  `,
})
export class LeaveApplicant {
  readonly leave = input.required<EmployeeLeave>();
}
