import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { checkmarkCircleOutline, closeCircleOutline } from 'ionicons/icons';
import { CustomDateFormatPipe } from '../../../core/dates/date-pipes';
import { JoinedPipe } from '../../../core/filters/joined.pipe';
import { Texts } from '../../../core/texts/texts.service';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { PageHeader } from '../../../core/ui/page-header';
import { pageState } from '../../../core/ui/page-state';
import { ChosenChild } from '../../../core/user/chosen-child';
import { StudentAbsentPeriod, StudentLeaveDate } from '../own-attendance';

/** All lessons of a day on which a student missed at least one. */
@Component({
  selector: 'page-student-attendance-details',
  imports: [
    CustomDateFormatPipe,
    IonCard,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    JoinedPipe,
    PageHeader,
    TranslatorPipe,
  ],
  template: `
    <page-header
      backTo="/student-attendance"
      [heading]="'student_attendance_details.title' | translator"
      [note]="child.name()"
    />
    <ion-content>
      <ion-card>
        <b>{{ info.date | customDateFormat: 'DD MMM YYYY' }}</b>
        <span>
          {{ 'student_attendance_details.absent' | translator }}
          <bdi
            ><b>{{ info.totalLeaves }}</b
            >/{{ info.totalPeriods }}</bdi
          >
          {{ 'student_attendance_details.classes' | translator }}
        </span>
      </ion-card>
      <ion-list [inset]="true">
        @for (period of info.periodData; track $index) {
          @let missed = wasAbsent(period);
          <ion-item>
            <ion-icon
              slot="start"
              [icon]="missed ? closeCircleOutline : checkmarkCircleOutline"
              [color]="missed ? 'danger' : 'success'"
              aria-hidden="true"
            />
            <ion-label>
              <h2>{{ period.subjectName }}</h2>
              @if (period.employeeData.length; as value) {
                <p>
                  {{
                    'student_attendance_details.instructor' | translator: { value, pluralize: true }
                  }}
                  {{ namesOf(period) }}
                </p>
              }
              <p>
                <bdi>{{ [period.startTime, period.endTime] | joined }}</bdi>
              </p>
              @if (missed) {
                <!-- For an empty value, the translator returns nothing, not even "Reason". -->
                <p>
                  {{
                    'student_attendance_details.reason'
                      | translator: { value: period.reason || ' ' }
                  }}
                </p>
              }
            </ion-label>
          </ion-item>
        }
      </ion-list>
    </ion-content>
  `,
  styles: `
    ion-card {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: var(--space-s);
      padding: var(--space-m);
    }
    ion-label p {
      white-space: normal;
    }
  `,
})
export class StudentAttendanceDetailsPage {
  readonly child = inject(ChosenChild);
  readonly info = pageState<{ data: StudentLeaveDate }>('data').data;
  private readonly texts = inject(Texts);
  readonly checkmarkCircleOutline = checkmarkCircleOutline;
  readonly closeCircleOutline = closeCircleOutline;

  /** Absences have a reason, even if it is empty. */
  wasAbsent({ reason }: StudentAbsentPeriod): boolean {
    return typeof reason === 'string';
  }

  namesOf({ employeeData }: StudentAbsentPeriod): string {
    return employeeData
      .map(({ employeeName }) => employeeName)
      .join(this.texts.get('common.comma'));
  }
}

const StudentAttendanceDetailsPageModule: Routes = [
  { path: '', component: StudentAttendanceDetailsPage },
];

export default StudentAttendanceDetailsPageModule;
