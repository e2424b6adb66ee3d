import { Component, computed, inject, input, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { interval, map } from 'rxjs';
import { dayjs } from '../../core/dates/dates';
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
import { GateManagementService } from '../gate-management.service';
import {
  GateBatchData,
  GatePersonData,
  optionsFor,
  PersonChoice,
  PersonInGroup,
  together,
} from '../people/people';
import { PersonField } from '../people/person-field';
import { ContactField, isConfirmed } from '../visitor/contact-field';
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
import { rowKind, wordsFor } from './rows';

type FormValues = Values & PersonInGroup & { parent?: Id };

const timeNow = () => dayjs().format('HH:mm');

/** A form as the school has set it up, for one record. */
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
  /** Another list begins the form anew. */
  readonly fields = input.required<Field[]>();
  readonly groups = input.required<Loaded<GateBatchData[]>>();
  /** Whether the school accepts photos of visitors. */
  readonly photos = input<SchoolAccepts>();
  /** The owner of a scanned card is being looked up. */
  readonly looking = input(false);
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
      ({ row }) => !row.startsWith('unseen') && (row !== 'photo' || this.photos()?.accepted()),
    ),
  );

  /** Now, until somebody begins to fill the form in. */
  private readonly time = signal(timeNow());
  readonly form = new PlainForm<FormValues>(
    () => {
      const time = this.time();
      const values = this.allRows().map(({ key, row }) => [key, rowKind(row).start(time)]);
      return Object.fromEntries(values) as FormValues;
    },
    (values) => {
      const type = this.entryType();
      const faults = this.rows().map((field) => [
        field.key,
        wordsFor(this.texts, faultOf(field, values[field.key], type), field.label),
      ]);
      return Object.fromEntries(faults) as Partial<Record<keyof FormValues, string>>;
    },
    (key) => {
      const row = this.rows().find((one) => one.key === key);
      return !!row && row.optional !== true && !['check', 'visitors'].includes(row.row);
    },
    (next, before) => this.follow(next, before),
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
  protected readonly verified = signal('');
  protected readonly maySend = computed(() => {
    const values = Object.values(this.form.values());
    const isUnderWay = (photo: AttachmentFile) => !photo.uploadComplete() && !photo.isCanceled();
    return (
      !this.looking() && !values.some((one) => one instanceof AttachmentFile && isUnderWay(one))
    );
  });
  protected readonly isVisit = isVisit;
  protected readonly optionsOf = optionsOf;
  protected readonly optionsFor = optionsFor;

  constructor() {
    interval(1000)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.form.begun()) this.time.set(timeNow());
      });
  }

  private follow(next: FormValues, before: FormValues): FormValues {
    const form = together(next, before);
    if (next.name !== before.name && !next.name.person) {
      // Where the group comes first, names are typed within it; else it means nothing without one.
      if (this.tab() === 'firstTab') form.batch = before.batch;
      else if (!next.name.text) form.batch = undefined;
    }
    if (form.name.person !== before.name.person) form.parent = undefined;
    return form;
  }

  /** The owner of a card; nobody, as long as he is not known. Nothing of the person before stays. */
  takeOwner(person?: GatePersonData): void {
    const name: PersonChoice = { text: person?.fullName ?? '', person };
    this.form.values.update((before) => ({
      ...together({ ...before, name }, before),
      parent: undefined,
    }));
    if (person) this.form.touch('name');
  }

  protected submit(): void {
    // The Enter key, too, must not be quicker than a photo or the owner of a card.
    if (!this.maySend() || this.sending()) return;
    if (this.form.check()) return this.send.emit(bodyOf(this.fields(), this.filled()));
    void this.common.presentToast('toast.fill_all_mandatory', 2000);
    this.showFirstFault();
  }

  /** The values as the server wants them, with those that nobody types. */
  private filled(): Values {
    const values = this.form.values();
    const sent = this.allRows().map(({ key, row }) => {
      const { sent } = rowKind(row);
      return [key, sent ? sent(values[key]) : values[key]];
    });
    const userId = values.name.person?.userId ?? '';
    const guardian = this.guardians.value()?.find(({ id }) => id === values.parent);
    return {
      ...(Object.fromEntries(sent) as Values),
      user_id: userId,
      student_id: userId,
      permitted_by_id: (values['permission_by'] as PersonChoice | undefined)?.person?.userId ?? '',
      mobile_verified: isConfirmed(values['visitor_contact_no'], this.verified()),
      ...(guardian && { guardian_id: guardian.id, visitor_name: guardian.name }),
    };
  }
}
