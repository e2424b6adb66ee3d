import { Directive, inject, output } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { map } from 'rxjs';
import { listOf } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { Texts } from '../../core/texts/texts.service';
import { AssignmentProvider } from '../assignment.provider';
import { AssignmentSubject } from '../records';

/** Lets a teacher choose one of his subjects: `<ion-fab-button select-subject (subjectSelect)="create($event)">`. */
@Directive({ selector: '[select-subject]', host: { '(click)': 'selectSubject()' } })
export class SelectSubjectDirective {
  private readonly service = inject(AssignmentProvider);
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(Texts);
  private readonly submission = new Submission();

  /** Nothing, when none was chosen. */
  readonly subjectSelect = output<AssignmentSubject | undefined>();

  protected selectSubject(): void {
    this.submission
      .send(this.service.getSubjects().pipe(map(listOf('subjects'))), {
        loader: 'Loading subjects',
      })
      .subscribe((subjects) => void (subjects.length ? this.ask(subjects) : this.tellOfNone()));
  }

  private async ask(subjects: AssignmentSubject[]): Promise<void> {
    const alert = await this.alerts.create({
      cssClass: 'question',
      header: this.texts.get('assignments.select_subject'),
      inputs: subjects.map((subject) => ({
        type: 'radio',
        label: `${subject.name} ( ${subject.batch_name ?? ''} )`,
        value: subject,
      })),
      buttons: [
        { text: this.texts.get('alert.btn_cancel'), role: 'cancel' },
        { text: this.texts.get('alert.btn_next'), role: 'next' },
      ],
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values?: AssignmentSubject }>();
    if (role === 'next') this.subjectSelect.emit(data?.values);
  }

  private async tellOfNone(): Promise<void> {
    const alert = await this.alerts.create({
      subHeader: this.texts.get('assignments.no_subjects'),
      buttons: [this.texts.get('alert.btn_ok')],
    });
    await alert.present();
  }
}
