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

/** What is wrong with each field, in words for the user. */
export type Faults<Values> = { [Name in keyof Values]?: string };

/**
 * A form that no signal form can hold: its fields come from a server, or its values are people and
 * files. Made again by `start`, it begins anew.
 *
 *     readonly form = new PlainForm(
 *       () => ({ name: this.former()?.name ?? '' }),
 *       ({ name }) => ({ name: name.trim() ? undefined : this.texts.get('visitor.name_missing') }),
 *     );
 *
 *     <ion-input entry="name" [of]="form" [label]="…" />
 *
 * Fields of our own are bound alike, once they are an `OwnField`. Before it is sent:
 * `if (!this.form.check()) return this.showFirstFault()`.
 */
export class PlainForm<Values extends object = Record<string, unknown>> {
  private readonly start: Signal<Values>;
  readonly values: WritableSignal<Values>;
  readonly changed = computed(() => !looksSame(this.values(), this.start()));
  private readonly faults: Signal<Faults<Values>>;
  /** Fields that say what is wrong with them, as the user has been there. */
  private readonly touched: WritableSignal<ReadonlySet<keyof Values>>;
  /** Somebody fills it in: another `start` would take that away. */
  readonly begun = computed(() => this.changed() || this.touched().size > 0);

  constructor(
    start: () => Values,
    faultsIn: (values: Values) => Faults<Values>,
    /** Fields that have a star. */
    readonly isMandatory: (name: keyof Values) => boolean = () => false,
    /** What else a change brings with it: another student, and his parent is no longer chosen. */
    private readonly follow: (next: Values, before: Values) => Values = (next) => next,
  ) {
    this.start = computed(start);
    this.values = linkedSignal(() => this.start());
    this.faults = computed(() => faultsIn(this.values()));
    this.touched = linkedSignal({ source: this.start, computation: () => new Set<keyof Values>() });
  }

  set<Name extends keyof Values>(name: Name, value: Values[Name]): void {
    if (this.values()[name] !== value)
      this.values.update((before) => this.follow({ ...before, [name]: value }, before));
  }

  touch(...names: (keyof Values)[]): void {
    this.touched.update((touched) => new Set([...touched, ...names]));
  }

  /** What the field says is wrong. */
  fault(name: keyof Values): string | undefined {
    return this.touched().has(name) ? this.faults()[name] : undefined;
  }

  /** Whether it can be sent; else each field says why not. */
  check(): boolean {
    const names = Object.keys(this.faults()) as (keyof Values)[];
    this.touch(...names);
    return !names.some((name) => this.faults()[name]);
  }
}

/**
 * Whether two values look the same in a form: an emptied field holds '' where it may have started with null, and a
 * typed number is a text.
 */
export function looksSame(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (!isObject(one) || !isObject(other)) return textOf(one) === textOf(other);
  return Object.keys({ ...one, ...other }).every((key) => looksSame(one[key], other[key]));
}

const textOf = (value: unknown) => String((value as string | null) ?? '');
const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/**
 * A field of our own that `entry` can bind: `providers: [ownField(() => DateField)]`. Its host gets the
 * class `mandatory` for a star.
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

/** Binds a field to one of a `PlainForm`: its value, its star, and what is wrong with it. */
@Directive({
  selector: '[entry]',
  host: {
    '(ionInput)': 'take($event)',
    '(ionChange)': 'take($event)',
    '(ionBlur)': 'leave()',
    '(ionDismiss)': 'touch()',
    '[class.mandatory]': 'of().isMandatory(entry())',
    '[class.ion-invalid]': '!!fault()',
    '[class.ion-touched]': '!!fault()',
    // With each letter typed, the kit makes its classes anew from these.
    '[class.ng-invalid]': '!!fault()',
    '[class.ng-touched]': '!!fault()',
  },
})
export class Entry<Values extends object> {
  readonly entry = input.required<keyof Values>();
  readonly of = input.required<PlainForm<Values>>();
  protected readonly fault = computed(() => this.of().fault(this.entry()));

  private readonly field = inject<ElementRef<Field>>(ElementRef).nativeElement;
  private readonly isBox = this.field.localName === 'ion-checkbox';
  private readonly own = inject(OwnField, { self: true, optional: true });

  constructor() {
    this.own?.value.subscribe((value) => this.set(value));
    this.own?.touch.subscribe(() => this.touch());
    effect(() => {
      const value = this.of().values()[this.entry()];
      if (this.own) this.own.value.set(value);
      else if (this.isBox) this.field.checked = !!value;
      else this.field.value = value;
    });
    effect(() => {
      if (this.own) this.own.errorText.set(this.fault());
      else this.field.errorText = this.fault();
    });
  }

  protected take(event: Event): void {
    const { target, detail } = event as CustomEvent<Partial<Field>>;
    // What is typed inside a list of choices rises, too.
    if (target !== this.field) return;
    this.set(this.isBox ? detail.checked : (detail.value ?? ''));
    if (this.isBox) this.touch();
  }

  private set(value: unknown): void {
    this.of().set(this.entry(), value as Values[keyof Values]);
  }

  /** A list of choices is left when it opens: it has its say when it closes. Fields of our own tell by `touch`. */
  protected leave(): void {
    if (!this.own && this.field.localName !== 'ion-select') this.touch();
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
 * Brings the first field that says what is wrong into view, as soon as it does:
 * `private readonly showFirstFault = firstFault()`, in the component around the fields.
 */
export function firstFault(): () => void {
  const injector = inject(Injector);
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const show = () =>
    element.querySelector('.ion-invalid.ion-touched')?.scrollIntoView({ block: 'center' });
  return () => void afterNextRender(show, { injector });
}
