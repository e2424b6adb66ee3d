import { Component, computed, inject, input, output, signal } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { map } from 'rxjs';
import { CommonService } from '../../core/feedback/common.service';
import { AttachmentFile } from '../../core/files/attachment-file';
import { SchoolAccepts } from '../../core/files/school-accepts';
import { listOf } from '../../core/http/reply';
import { load, Loaded } from '../../core/loading/load';
import { SendButton } from '../../core/loading/send-button';
import { Id } from '../../core/models/model';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ChoiceField } from '../../core/ui/choice-field';
import { DateField } from '../../core/ui/date-field';
import { Entry, firstFault, PlainForm } from '../../core/ui/plain-form';
import { currentTime } from '../current-time';
import { GateManagementService } from '../gate-management.service';
import {
  GateBatchData,
  GatePersonData,
  matchPersonAndGroup,
  optionsFor,
  PersonChoice,
  PersonInGroup,
} from '../people/people';
import { PersonField } from '../people/person-field';
import { ContactField, isVerifiedNumber } from '../visitor/contact-field';
import { PhotoField } from '../visitor/photo-field';
import { VisiteeField } from '../visitor/visitee-field';
import { VisitorsField } from '../visitor/visitors-field';
import { ChecksField } from './checks-field';
import {
  bodyOf,
  EntryType,
  faultOf,
  Field,
  isVisit,
  optionsOf,
  rowOf,
  Tab,
  Values,
} from './fields';
import { messageFor, rowKind } from './rows';

type FormValues = Values & PersonInGroup & { parent?: Id };

/** One tab of the form for a new record. The school defines the fields. */
@Component({
  selector: 'gate-form',
  imports: [
    ChecksField,
    ChoiceField,
    ContactField,
    DateField,
    Entry,
    IonCheckbox,
    IonInput,
    IonTextarea,
    PersonField,
    PhotoField,
    SendButton,
    TranslatorPipe,
    VisiteeField,
    VisitorsField,
  ],
  templateUrl: './gate-form.html',
  styleUrl: './gate-form.css',
})
export class GateForm {
  private readonly service = inject(GateManagementService);
  private readonly common = inject(CommonService);
  private readonly texts = inject(Texts);
  private readonly showFirstFault = firstFault();

  readonly entryType = input.required<EntryType>();
  readonly tab = input.required<Tab>();
  /** A new array resets the form. */
  readonly fields = input.required<Field[]>();
  readonly groups = input.required<Loaded<GateBatchData[]>>();
  /** Tells whether the school accepts photos of visitors. */
  readonly photos = input<SchoolAccepts>();
  /** The user has scanned a card, and the request for its owner is in flight. */
  readonly isFindingOwner = input(false);
  readonly sending = input(false);
  readonly send = output<Values>();

  private readonly allRows = computed(() =>
    this.fields().map((field) => ({
      ...field,
      row: rowOf(field, this.entryType()),
      choices: optionsOf(field).map((name, id) => ({ id, name })),
    })),
  );
  protected readonly rows = computed(() =>
    this.allRows().filter(
      ({ row }) => !row.startsWith('hidden') && (row !== 'photo' || this.photos()?.accepted()),
    ),
  );

  /** The current time, until the user starts to fill in the form. */
  private readonly time = currentTime(() => this.form.begun());
  readonly form = new PlainForm<FormValues>(
    () => {
      const time = this.time();
      const values = this.allRows().map(({ key, row }) => [key, rowKind(row).initialValue(time)]);
      return Object.fromEntries(values) as FormValues;
    },
    (values) => {
      const type = this.entryType();
      const faults = this.rows().map((field) => [
        field.key,
        messageFor(this.texts, faultOf(field, values[field.key], type), field.label),
      ]);
      return Object.fromEntries(faults) as Partial<Record<keyof FormValues, string>>;
    },
    (key) => {
      const field = this.rows().find((other) => other.key === key);
      return !!field && field.optional !== true && !['check', 'visitors'].includes(field.row);
    },
    (next, before) => this.updateOtherFields(next, before),
  );

  readonly guardians = load({
    params: () => (this.entryType() === 'parent' ? this.form.values().name.person?.id : undefined),
    stream: (id) =>
      this.service.getGuardian(id).pipe(
        map(listOf('guardians')),
        map((all) => all.map(({ id, guardian_name }) => ({ id, name: guardian_name }))),
      ),
    forbidden: 'stay',
  });
  protected readonly verifiedNumber = signal('');
  protected readonly maySend = computed(() => {
    const values = Object.values(this.form.values());
    const isUploading = (photo: AttachmentFile) => !photo.uploadComplete() && !photo.isCanceled();
    return (
      !this.isFindingOwner() &&
      !values.some((value) => value instanceof AttachmentFile && isUploading(value))
    );
  });
  protected readonly isVisit = isVisit;
  protected readonly optionsOf = optionsOf;
  protected readonly optionsFor = optionsFor;

  private updateOtherFields(next: FormValues, before: FormValues): FormValues {
    const form = matchPersonAndGroup(next, before);
    if (next.name !== before.name && !next.name.person) {
      // In the first tab, the user has chosen the group before the name, so the group stays.
      // In the second tab, an empty name also clears the group.
      if (this.tab() === 'firstTab') form.batch = before.batch;
      else if (!next.name.text) form.batch = undefined;
    }
    if (form.name.person !== before.name.person) form.parent = undefined;
    return form;
  }

  /** Fills in the owner of a scanned card. Without an argument, removes the previous person and their guardian. */
  setPerson(person?: GatePersonData): void {
    const name: PersonChoice = { text: person?.fullName ?? '', person };
    this.form.values.update((before) => ({
      ...matchPersonAndGroup({ ...before, name }, before),
      parent: undefined,
    }));
    if (person) this.form.touch('name');
  }

  protected submit(): void {
    // The Enter key must not submit the form while a photo is uploading or the owner of a card is loading.
    if (!this.maySend() || this.sending()) return;
    if (this.form.check()) return this.send.emit(bodyOf(this.fields(), this.valuesToSend()));
    void this.common.presentToast('toast.fill_all_mandatory', 2000);
    this.showFirstFault();
  }

  /** The values for the request, including those of hidden fields. */
  private valuesToSend(): Values {
    const values = this.form.values();
    const converted = this.allRows().map(({ key, row }) => {
      const { toRequest } = rowKind(row);
      return [key, toRequest ? toRequest(values[key]) : values[key]];
    });
    const userId = values.name.person?.userId ?? '';
    const guardian = this.guardians.value()?.find(({ id }) => id === values.parent);
    return {
      ...(Object.fromEntries(converted) as Values),
      user_id: userId,
      student_id: userId,
      permitted_by_id: (values['permission_by'] as PersonChoice | undefined)?.person?.userId ?? '',
      mobile_verified: isVerifiedNumber(values['visitor_contact_no'], this.verifiedNumber()),
      ...(guardian && { guardian_id: guardian.id, visitor_name: guardian.name }),
    };
  }
}
