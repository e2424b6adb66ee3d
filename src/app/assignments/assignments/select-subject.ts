import { Directive, inject, output } from '@angular/core';
import { map } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { listOf } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { AssignmentProvider } from '../assignment.provider';
import { AssignmentSubject } from '../records';

/** Lets a teacher choose one of their subjects: `<ion-fab-button select-subject (subjectSelect)="create($event)">` */
@Directive({ selector: '[select-subject]', host: { '(click)': 'selectSubject()' } })
export class SelectSubjectDirective {
  private readonly service = inject(AssignmentProvider);
  private readonly common = inject(CommonService);
  private readonly submission = new Submission();

  readonly subjectSelect = output<AssignmentSubject>();

  protected selectSubject(): void {
    this.submission
      .send(this.service.getSubjects().pipe(map(listOf('subjects'))), {
        loader: 'Loading subjects',
      })
      .subscribe(
        (subjects) =>
          void (subjects.length
            ? this.choose(subjects)
            : this.common.presentAlert('assignments.no_subjects')),
      );
  }

  private async choose(subjects: AssignmentSubject[]): Promise<void> {
    const subject = await this.common.choose({
      header: 'assignments.select_subject',
      options: subjects.map((subject) => ({
        value: subject,
        name: [subject.name, subject.batch_name && `(\u00a0${subject.batch_name}\u00a0)`]
          .filter(Boolean)
          .join(' '),
      })),
      confirm: 'alert.btn_next',
      cancel: 'alert.btn_cancel',
    });
    if (subject) this.subjectSelect.emit(subject);
  }
}
