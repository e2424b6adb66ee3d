import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { bookmarksOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { load } from '../../../core/loading/load';
import { assertSuccess } from '../../../core/http/reply';
import { Batch, Subject } from '../../../core/school/batch';
import { BatchProvider } from '../../../core/school/batch.provider';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { EmptyState } from '../../../core/ui/empty-state';
import { LoadEnd } from '../../../core/loading/load-end';
import { PageHeader } from '../../../core/ui/page-header';
import { pageState } from '../../../core/ui/page-state';
import { SessionGuard } from '../../../core/user/session-guard';
import { SubjectCard } from './subject-card';

/** The subjects of a class, each with its first teacher. */
@Component({
  selector: 'page-batch-subjects',
  imports: [EmptyState, IonContent, LoadEnd, PageHeader, SubjectCard, TranslatorPipe],
  template: `
    <page-header [heading]="'batch_subjects.subjects' | translator" [note]="batch.fullName" />
    <ion-content>
      @for (subject of subjects.value(); track $index) {
        <subject-card
          [subject]="subject"
          [weekly]="
            'batch_subjects.weekly_classes'
              | translator: { maxWeeklyClasses: subject.maxWeeklyClasses }
          "
          [teachers]="subject.employees?.slice(0, 1)"
        />
      } @empty {
        @if (subjects.value()) {
          <empty-state
            [message]="'batch_subjects.subjects_are_not_added_to_this_batch_yet' | translator"
            [icon]="bookmarksOutline"
          />
        } @else {
          <load-end [of]="subjects" />
        }
      }
    </ion-content>
  `,
})
export class BatchSubjectsPage {
  private readonly provider = inject(BatchProvider);
  private readonly session = inject(SessionGuard).open();
  readonly batch = pageState<{ batch: Batch }>('batch').batch;

  readonly bookmarksOutline = bookmarksOutline;
  readonly subjects = load({
    params: () => this.session,
    stream: () =>
      this.provider.loadBatchSubjects(this.batch.id).pipe(
        map(assertSuccess),
        map(({ subjects }) => (subjects ?? []).map((subject) => new Subject(subject))),
      ),
  });
}

const BatchSubjectsPageModule: Routes = [{ path: '', component: BatchSubjectsPage }];

export default BatchSubjectsPageModule;
