import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { map } from 'rxjs';
import { dayjs } from '../../core/dates/dates';
import { CommonService } from '../../core/feedback/common.service';
import { AttachmentFile } from '../../core/files/attachment-file';
import { load, Loaded } from '../../core/loading/load';
import { listOf } from '../../core/http/reply';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { DateField } from '../../core/ui/date-field';
import { SendButton } from '../../core/loading/send-button';
import { GateManagementService } from '../gate-management.service';
import { ListField } from '../people/list-field';
import {
  GateBatchData,
  GatePersonData,
  PersonChoice,
  PersonInGroup,
  withGroup,
  withPerson,
} from '../people/people';
import { PersonField } from '../people/person-field';
import { ContactField, isConfirmed } from '../visitor/contact-field';
import { PhotoField } from '../visitor/photo-field';
import { VisiteeField } from '../visitor/visitee-field';
import { VisitorsField } from '../visitor/visitors-field';
import { Faulty } from '../../core/ui/faulty';
import { FaultTextPipe } from './fault-text.pipe';
import {
  bodyOf,
  EntryType,
  Fault,
  faultOf,
  Field,
  integerOf,
  optionsOf,
  Row,
  rowOf,
  startOf,
  Tab,
  Values,
} from './fields';

/**
 * A form as the school has set it up, for one record. Its values are people, photos and lists, too,
 * which signal forms would take apart: so it keeps them itself.
 */
@Component({
  selector: 'gate-form',
  imports: [
    ContactField,
    DateField,
    FaultTextPipe,
    Faulty,
    IonCheckbox,
    IonInput,
    IonSelect,
    IonSelectOption,
    IonTextarea,
    ListField,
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
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly entryType = input.required<EntryType>();
  readonly tab = input.required<Tab>();
  /** Another list begins the form anew. */
  readonly fields = input.required<Field[]>();
  readonly groups = input.required<Loaded<GateBatchData[]>>();
  /** The school takes photos of visitors. */
  readonly takesPhotos = input(false);
  /** The owner of a scanned card is being looked up. */
  readonly looking = input(false);
  readonly sending = input(false);
  readonly send = output<Values>();

  readonly rows = computed(() =>
    this.fields().flatMap((field) => {
      const row = rowOf(field, this.entryType());
      return row && (row !== 'photo' || this.takesPhotos()) ? [{ field, row }] : [];
    }),
  );
  private readonly start = computed((): Values => {
    const time = dayjs().format('HH:mm');
    return Object.fromEntries(this.fields().map((field) => [field.key, startOf(field, time)]));
  });
  protected readonly values = linkedSignal(() => this.start());
  readonly changed = computed(() => this.values() !== this.start());

  /** Fields that the user has left: these say what is wrong. */
  private readonly touched = linkedSignal<unknown, ReadonlySet<string>>({
    source: this.fields,
    computation: () => new Set(),
  });
  private readonly faults = computed(() => {
    const faults = this.rows().map(({ field, row }): [string, Fault | undefined] => [
      field.key,
      faultOf(field, row, this.values()[field.key], this.entryType()),
    ]);
    return new Map(faults.filter(([, fault]) => fault));
  });

  protected readonly person = computed(() => (this.values()['name'] as PersonChoice).person);
  readonly guardians = load({
    params: () => (this.entryType() === 'parent' ? this.person()?.id : undefined),
    stream: (id) =>
      this.service.getGuardian(id).pipe(
        map(listOf('guardians')),
        map((all) => all.map(({ id, guardian_name }) => ({ id, fullName: guardian_name }))),
      ),
    forbidden: 'stay',
  });
  protected readonly verified = signal('');
  protected readonly maySend = computed(() => {
    const photos = Object.values(this.values()).filter((value) => value instanceof AttachmentFile);
    return !this.looking() && photos.every((photo) => photo.uploadComplete());
  });
  protected readonly optionsOf = optionsOf;

  protected faultAt(key: string): Fault | undefined {
    return this.touched().has(key) ? this.faults().get(key) : undefined;
  }

  protected touch(key: string): void {
    this.touched.update((touched) => new Set(touched).add(key));
  }

  protected set(key: string, value: unknown): void {
    this.merge({ [key]: value });
  }

  private merge(values: Values): void {
    this.values.update((others) => ({ ...others, ...values }));
  }

  protected tick(key: string, option: string, checked: boolean, options: string[]): void {
    const ticked = this.values()[key] as string[];
    this.set(
      key,
      options.filter((one) => (one === option ? checked : ticked.includes(one))),
    );
    this.touch(key);
  }

  /** Typed, picked from the suggestions, or found by his card. */
  choosePerson(name: PersonChoice): void {
    const next = withPerson(this.personInGroup(), name);
    if (!name.person) {
      // Where the group comes first, names are typed within it; else it means nothing without one.
      if (this.tab() === 'firstTab') next.batch = this.personInGroup().batch;
      else if (!name.text) next.batch = null;
    }
    this.merge({ ...next, parent: null });
  }

  protected chooseGroup(batch: string | null): void {
    const next = withGroup(this.personInGroup(), batch);
    this.merge({ ...next, ...(next.name.person !== this.person() && { parent: null }) });
  }

  private personInGroup(): PersonInGroup {
    return this.values() as unknown as PersonInGroup;
  }

  protected submit(): void {
    // The Enter key, too, must not be quicker than a photo or the owner of a card.
    if (!this.maySend() || this.sending()) return;
    this.touched.set(new Set(this.fields().map(({ key }) => key)));
    if (!this.faults().size) return this.send.emit(bodyOf(this.fields(), this.filled()));
    void this.common.presentToast('toast.fill_all_mandatory', 2000);
    const showFirst = () =>
      this.element.querySelector('.faulty')?.scrollIntoView({ block: 'center' });
    afterNextRender(showFirst, { injector: this.injector });
  }

  /** The values as the server wants them, with those that nobody types. */
  private filled(): Values {
    const values = this.values();
    const sent = this.rows().map(({ field: { key }, row }) => [key, sentOf(row, values[key])]);
    const userId = this.person()?.userId ?? '';
    const guardian = this.guardians.value()?.find(({ id }) => String(id) === values['parent']);
    return {
      ...values,
      user_id: userId,
      student_id: userId,
      permitted_by_id: (values['permission_by'] as PersonChoice | undefined)?.person?.userId ?? '',
      mobile_verified: isConfirmed(values['visitor_contact_no'], this.verified()),
      ...(guardian && { guardian_id: guardian.id, visitor_name: guardian.fullName }),
      ...(Object.fromEntries(sent) as Values),
    };
  }
}

function sentOf(row: Row, value: unknown): unknown {
  if (row === 'number' || row === 'contact') return integerOf(value);
  if (row === 'visitee') return (value as GatePersonData | null)?.id ?? null;
  if (row !== 'photo' || !value) return value;
  const { id, record } = value as AttachmentFile;
  return { id, ...record, attachment_size: '' };
}
