import { computed, signal, WritableSignal } from '@angular/core';
import { allUploaded, StoredFile, totalSize } from '../core/files/attachment-field';
import { AttachmentFile } from '../core/files/attachment-file';
import { filesToSend } from './arrived';
import {
  faultsOf,
  FormSchema,
  isOn,
  fileLimitsOf,
  startValues,
  Values,
  valuesToSend,
  withDetails,
} from './schema-form';

/** A form that is being filled in; `<schema-fields>` shows it. */
export class SchemaForm {
  private readonly start: Values;
  readonly values: WritableSignal<Values>;
  /** Files that were added here, and those that the server has. */
  readonly files = signal<readonly AttachmentFile[]>([]);
  readonly stored: WritableSignal<readonly StoredFile[]>;
  /** Fields whose faults show, as the user has been there. */
  readonly touched = signal<Record<string, boolean>>({});
  readonly schema: FormSchema;
  readonly fileLimits;

  constructor(schema: FormSchema, values: Values = {}, stored: readonly StoredFile[] = []) {
    this.schema = withDetails(schema);
    this.start = startValues(this.schema, values);
    this.values = signal(this.start);
    this.stored = signal(stored);
    this.fileLimits = fileLimitsOf(schema);
  }

  readonly faults = computed(() => faultsOf(this.schema, this.values()));
  readonly hasTooManyFiles = computed(() => {
    const { count, max } = this.schema['attachments'] ?? {};
    const kept = this.stored().filter(({ _destroy }) => !_destroy);
    return (
      this.files().length + kept.length > (count ?? Infinity) ||
      totalSize(this.files(), kept) > (max ?? Infinity)
    );
  });
  readonly isComplete = computed(
    () => !Object.keys(this.faults()).length && !this.hasTooManyFiles(),
  );
  readonly isUploaded = computed(() => allUploaded(this.files()));
  readonly changed = computed(
    () =>
      this.values() !== this.start ||
      this.files().length > 0 ||
      this.stored().some(({ _destroy }) => _destroy),
  );

  isOn = (name: string): boolean => isOn(this.schema, name, this.values());

  change(name: string, value: unknown): void {
    this.values.update((values) => ({ ...values, [name]: value }));
  }

  touch(...names: string[]): void {
    const touched = Object.fromEntries(names.map((name) => [name, true]));
    this.touched.update((before) => ({ ...before, ...touched }));
  }

  toSend(): Values {
    const values = valuesToSend(this.schema, this.values());
    if (!('attachments' in values)) return values;
    return { ...values, attachments: filesToSend(this.files(), this.stored()) };
  }
}
