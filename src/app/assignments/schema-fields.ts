import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonInput } from '@ionic/angular/ion-input';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { dayjs } from '../core/dates/dates';
import { RichTextEditorDirective } from '../core/editor/redactor';
import { Modals } from '../core/feedback/modals';
import { AttachmentField } from '../core/files/attachment-field';
import { KeyValuePipe } from '../core/filters/key-value.pipe';
import { Id } from '../core/models/model';
import { TranslatorPipe } from '../core/texts/translator.pipe';
import { DateField } from '../core/ui/date-field';
import { Faulty } from '../core/ui/faulty';
import { Entry, firstFault } from '../core/ui/plain-form';
import { AttendeesSelectionComponent } from './assignment-create/attendees-selection';
import { AssignmentSubject } from './records';
import { choicesOf, inputOf } from './schema-form';
import { SchemaForm } from './schema-form-state';

/**
 * Shows the fields of a form that the server describes:
 * `<schema-fields #fields group="assignment" [form]="form" />`. Call `fields.check()` before you send the form.
 */
@Component({
  selector: 'schema-fields',
  imports: [
    AttachmentField,
    DateField,
    Entry,
    Faulty,
    IonButton,
    IonCheckbox,
    IonInput,
    IonRadio,
    IonRadioGroup,
    IonSelect,
    IonSelectOption,
    IonTextarea,
    KeyValuePipe,
    RichTextEditorDirective,
    TranslatorPipe,
  ],
  templateUrl: './schema-fields.html',
  styleUrl: './schema-fields.css',
})
export class SchemaFields {
  private readonly modals = inject(Modals);
  private readonly showFirstFault = firstFault();

  readonly form = input.required<SchemaForm>();
  /** Tells the school's storage what the uploaded files belong to: see `AttachmentField`. */
  readonly group = input.required<string>();
  /** The user can choose among the students of this subject. */
  readonly subject = input<AssignmentSubject>();

  protected readonly inputOf = inputOf;
  protected readonly choicesOf = choicesOf;

  /** Returns true if the form can be sent. If not, shows the errors and scrolls to the first one. */
  check(): boolean {
    const isComplete = this.form().check() && !this.form().hasTooManyFiles();
    if (!isComplete) this.showFirstFault();
    return isComplete;
  }

  /** Not now, but in five minutes: the time must not be over before the teacher has saved the form. */
  protected earliestTime(): string {
    return dayjs().add(5, 'minutes').format('YYYY-MM-DDTHH:mm');
  }

  protected async openAttendeeSelectionPage(): Promise<void> {
    const form = this.form();
    const ids = await this.modals.ask(AttendeesSelectionComponent, {
      subject: this.subject(),
      selectedAttendees: form.values()['student_ids'] as Id[],
    });
    if (ids) form.set('student_ids', ids);
    form.touch('student_ids');
  }
}
