import { Component, computed, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { linkOutline } from 'ionicons/icons';
import { FileLink } from '../core/files/file-link';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { EmployeeLeave } from './leave';

addIcons({ linkOutline });

/**
 * The type, dates, reason and files of an application. `details` is the loaded record, `leave` the one from
 * the list. The dates go inside:
 * `<leave-facts [leave]="leave" [details]="details()">{{ leave.dateRange }}</leave-facts>`.
 */
@Component({
  selector: 'leave-facts',
  imports: [FileLink, TranslatorPipe],
  template: `
    <dl>
      <div>
        <dt>{{ 'leave_requests_details.leave_type' | translator }}</dt>
        <dd>{{ leave().employeeLeaveTypeName }}</dd>
      </div>
      <div>
        <dt>{{ 'leave_requests_details.date' | translator }}</dt>
        <dd><ng-content /></dd>
      </div>
      @for (count of counts(); track count.label) {
        <div class="count">
          <dt>{{ count.label | translator }}</dt>
          <dd>
            {{ count.value }}
            @if (count.note) {
              <span>({{ count.note }})</span>
            }
          </dd>
        </div>
      }
      @if (leave().reason; as reason) {
        <div>
          <dt>{{ 'leave_requests_details.reason' | translator }}</dt>
          <dd class="written" dir="auto">{{ reason }}</dd>
        </div>
      }
      @if (newest().attachments?.length) {
        <div>
          <dt>{{ 'leave_requests_details.attachments' | translator }}</dt>
          @for (file of newest().attachments; track $index) {
            <dd>
              <file-link
                icon="link-outline"
                [file]="{ fileName: file.name, mimeType: file.type, url: file.url }"
              />
            </dd>
          }
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-m) var(--space-l);
      margin: 0;
    }
    div {
      flex: 0 0 100%;
    }
    .count {
      flex: none;
      max-width: 100%;
    }
    dt {
      font-size: var(--text-s);
      color: var(--text-quiet);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
    .written {
      white-space: pre-line;
      text-align: -webkit-match-parent;
      text-align: match-parent;
    }
  `,
})
export class LeaveFacts {
  readonly leave = input.required<EmployeeLeave>();
  readonly details = input<EmployeeLeave>();
  readonly newest = computed(() => this.details() ?? this.leave());
  readonly counts = computed(() => {
    const { daysCount, isHalfDay, halfDayType } = this.newest();
    const { additionalLeaveCount, lopCount } = this.details() ?? {};
    return [
      { label: 'days', value: daysCount, note: isHalfDay && halfDayType },
      { label: 'additional_leaves', value: additionalLeaveCount },
      { label: 'loss_of_pay', value: lopCount },
    ]
      .filter(({ value }) => Number(value))
      .map((count) => ({ note: '', ...count, label: `leave_requests_details.${count.label}` }));
  });
}
