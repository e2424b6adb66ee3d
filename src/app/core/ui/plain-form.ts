import {
  afterNextRender,
  computed,
  Directive,
  effect,
  ElementRef,
  forwardRef,
  inject,
  Injector,
  input,
  linkedSignal,
  ModelSignal,
  OutputEmitterRef,
  Provider,
  Signal,
  Type,
  WritableSignal,
} from '@angular/core';

/** The error message of each invalid field. */
export type Faults<Values> = { [Name in keyof Values]?: string };

/**
 * For forms that Angular's signal forms don't support: their fields come from a server, or their values are
 * people. The first function returns the values at the start. If they change, the form starts again.
 *
 *     readonly form = new PlainForm(
 *       () => ({ name: this.visitor()?.name ?? '' }),
 *       ({ name }) => ({ name: name.trim() ? undefined : this.texts.get('visitor.name_missing') }),
 *     );
 *
 *     <ion-input entry="name" [of]="form" [label]="…" />
 *
 * `entry` also works on our own fields, if they are an `OwnField`. `<attachment-field>` is none: it stands
 * beside the form, with `[(files)]`. Before you send the form:
 * `if (!this.form.check()) return this.showFirstFault()`.
 */
export class PlainForm<Values extends object = Record<string, unknown>> {
  private readonly start: Signal<Values>;
  readonly values: WritableSignal<Values>;
  readonly changed = computed(() => !looksSame(this.values(), this.start()));
  private readonly faults: Signal<Faults<Values>>;
  /** Fields that show their error, because the user has left them or tried to send the form. */
  private readonly touched: WritableSignal<ReadonlySet<keyof Values>>;
  /** The user has begun to fill in the form. New start values would delete their input. */
  readonly begun = computed(() => this.changed() || this.touched().size > 0);

  constructor(
    start: () => Values,
    faultsIn: (values: Values) => Faults<Values>,
    /** Mandatory fields have a star. */
    readonly isMandatory: (name: keyof Values) => boolean = () => false,
    /** Changes other values, too. For example, a new student removes the chosen parent. */
    private readonly changeRelated: (next: Values, before: Values) => Values = (next) => next,
  ) {
    this.start = computed(start);
    this.values = linkedSignal(() => this.start());
    this.faults = computed(() => faultsIn(this.values()));
    this.touched = linkedSignal({ source: this.start, computation: () => new Set<keyof Values>() });
  }

  set<Name extends keyof Values>(name: Name, value: Values[Name]): void {
    if (this.values()[name] !== value)
      this.values.update((before) => this.changeRelated({ ...before, [name]: value }, before));
  }

  touch(...names: (keyof Values)[]): void {
    this.touched.update((touched) => new Set([...touched, ...names]));
  }

  /** The error that the field shows. */
  fault(name: keyof Values): string | undefined {
    return this.touched().has(name) ? this.faults()[name] : undefined;
  }

  /** Returns true if the form can be sent. If not, all invalid fields show their errors. */
  check(): boolean {
    const names = Object.keys(this.faults()) as (keyof Values)[];
    this.touch(...names);
    return !names.some((name) => this.faults()[name]);
  }
}

/**
 * True if the user sees no difference between two values. After typing, a field has a text: '' instead of null,
 * or '5' instead of 5.
 */
export function looksSame(value: unknown, other: unknown): boolean {
  if (value === other) return true;
  if (!isObject(value) || !isObject(other)) return textOf(value) === textOf(other);
  return Object.keys({ ...value, ...other }).every((key) => looksSame(value[key], other[key]));
}

const textOf = (value: unknown) => String((value as string | null) ?? '');
const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/**
 * The base class of our own fields, for `entry`: `providers: [ownField(() => DateField)]`. If the host element
 * has the class `mandatory`, the field must show a star.
 */
export abstract class OwnField<Value = unknown> {
  abstract readonly value: ModelSignal<Value>;
  abstract readonly errorText: ModelSignal<string | undefined>;
  abstract readonly touch: OutputEmitterRef<void>;
}

export const ownField = <Value>(field: () => Type<OwnField<Value>>): Provider => ({
  provide: OwnField,
  useExisting: forwardRef(field),
});

const FIELDS = ['ion-input', 'ion-textarea', 'ion-select', 'ion-checkbox', 'ion-radio-group'];

/** Connects a field with a `PlainForm`, which sets its value, its star and its error. */
@Directive({
  selector: '[entry]',
  host: {
    '(ionInput)': 'takeValue($event)',
    '(ionChange)': 'takeValue($event)',
    '(ionBlur)': 'handleBlur()',
    '(ionDismiss)': 'touch()',
    '[class.mandatory]': 'of().isMandatory(entry())',
    '[class.ion-invalid]': '!!fault()',
    '[class.ion-touched]': '!!fault()',
    // When the user types, the UI kit sets the classes above again, from these two.
    '[class.ng-invalid]': '!!fault()',
    '[class.ng-touched]': '!!fault()',
  },
})
export class Entry<Values extends object> {
  readonly entry = input.required<keyof Values>();
  readonly of = input.required<PlainForm<Values>>();
  protected readonly fault = computed(() => this.of().fault(this.entry()));

  private readonly field = inject<ElementRef<Field>>(ElementRef).nativeElement;
  private readonly isCheckbox = this.field.localName === 'ion-checkbox';
  private readonly ownComponent = inject(OwnField, { self: true, optional: true });

  constructor() {
    const { localName } = this.field;
    // The form would never get the user's input, and would be sent without it.
    if (!this.ownComponent && !FIELDS.includes(localName))
      throw new Error(
        `A form can't read <${localName}>. "entry" needs an OwnField or an Ionic field.`,
      );
    this.ownComponent?.value.subscribe((value) => this.set(value));
    this.ownComponent?.touch.subscribe(() => this.touch());
    effect(() => {
      const value = this.of().values()[this.entry()];
      if (this.ownComponent) this.ownComponent.value.set(value);
      else if (this.isCheckbox) this.field.checked = !!value;
      else this.field.value = value;
    });
    effect(() => {
      if (this.ownComponent) this.ownComponent.errorText.set(this.fault());
      else this.field.errorText = this.fault();
    });
  }

  protected takeValue(event: Event): void {
    const { target, detail } = event as CustomEvent<Partial<Field>>;
    // Events of fields inside this field arrive here, too.
    if (target !== this.field) return;
    this.set(this.isCheckbox ? detail.checked : (detail.value ?? ''));
    if (this.isCheckbox) this.touch();
  }

  private set(value: unknown): void {
    this.of().set(this.entry(), value as Values[keyof Values]);
  }

  /** An `ion-select` also loses the focus when it opens, so `ionDismiss` touches it. Our own fields emit `touch`. */
  protected handleBlur(): void {
    if (!this.ownComponent && this.field.localName !== 'ion-select') this.touch();
  }

  protected touch(): void {
    this.of().touch(this.entry());
  }
}

interface Field extends HTMLElement {
  value: unknown;
  checked?: boolean;
  errorText?: string;
}

/**
 * Returns a function that scrolls to the first field with an error, after the error has appeared. Call it in
 * the component around the fields: `private readonly showFirstFault = firstFault()`.
 */
export function firstFault(): () => void {
  const injector = inject(Injector);
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const show = () =>
    element.querySelector('.ion-invalid.ion-touched')?.scrollIntoView({ block: 'center' });
  return () => void afterNextRender(show, { injector });
}
