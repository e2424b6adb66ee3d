import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { bookOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { load } from '../../../core/loading/load';
import { assertSuccess } from '../../../core/http/reply';
import { Subject } from '../../../core/school/batch';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { EmptyState } from '../../../core/ui/empty-state';
import { LoadEnd } from '../../../core/loading/load-end';
import { PageHeader } from '../../../core/ui/page-header';
import { ChosenChild } from '../../../core/user/chosen-child';
import { SessionGuard } from '../../../core/user/session-guard';
import { TimetableService } from '../timetable/timetable.service';
import { SubjectCard } from './subject-card';

/** The subjects of a student, with their teachers. */
@Component({
  selector: 'page-subjects',
  imports: [EmptyState, IonContent, LoadEnd, PageHeader, SubjectCard, TranslatorPipe],
  template: `
    <page-header [heading]="'subjects.title' | translator" [note]="child.name()" />
    <ion-content>
      @for (subject of subjects.value(); track $index) {
        <subject-card
          [subject]="subject"
          [weekly]="
            'subjects.weekly_classes' | translator: { maxWeeklyClasses: subject.maxWeeklyClasses }
          "
          [teachers]="subject.employees"
        >
          <p>{{ 'subjects.no_teachers_assigned' | translator }}</p>
        </subject-card>
      } @empty {
        @if (subjects.value()) {
          <empty-state [message]="'subjects.no_subjects' | translator" [icon]="bookOutline" />
        } @else {
          <load-end [of]="subjects" />
        }
      }
    </ion-content>
  `,
  styles: `
    p {
      margin: var(--space-s) 0 0;
    }
  `,
})
export class SubjectsPage {
  private readonly service = inject(TimetableService);
  private readonly session = inject(SessionGuard).open({ userId: 'User not found' });

  readonly child = inject(ChosenChild);
  readonly bookOutline = bookOutline;
  readonly subjects = load({
    params: () => this.session,
    stream: ({ userId }) =>
      this.service.loadSubjects(userId).pipe(
        map(assertSuccess),
        map(({ subjects }) => (subjects ?? []).map((subject) => new Subject(subject))),
      ),
  });
}

const SubjectsPageModule: Routes = [{ path: '', component: SubjectsPage }];

export default SubjectsPageModule;
