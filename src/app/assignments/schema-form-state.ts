import { computed, signal, WritableSignal } from '@angular/core';
import { allUploaded, StoredFile, totalSize } from '../core/files/attachment-field';
import { AttachmentFile } from '../core/files/attachment-file';
import { Texts } from '../core/texts/texts.service';
import { Faults, PlainForm } from '../core/ui/plain-form';
import { filesToSend } from './arrived';
import {
  Fault,
  faultsOf,
  fileLimitsOf,
  FormSchema,
  isOn,
  startValues,
  Values,
  valuesToSend,
  withDetails,
} from './schema-form';

/** A form that is being filled in; `<schema-fields>` shows it. */
export class SchemaForm extends PlainForm<Values> {
  /** Files that were added here, and those that the server has. */
  readonly files = signal<readonly AttachmentFile[]>([]);
  readonly stored: WritableSignal<readonly StoredFile[]>;
  readonly schema: FormSchema;
  readonly fileLimits;

  constructor(
    texts: Pick<Texts, 'get'>,
    schema: FormSchema,
    values: Values = {},
    stored: readonly StoredFile[] = [],
  ) {
    const fields = withDetails(schema);
    const inWords = ([name, faults]: [string, Fault[]]) => [
      name,
      faults.map(([key, values]) => texts.get(key, values)).join(' '),
    ];
    super(
      () => startValues(fields, values),
      (values) =>
        Object.fromEntries(Object.entries(faultsOf(fields, values)).map(inWords)) as Faults<Values>,
      (name) => fields[name].optional === false,
    );
    this.schema = fields;
    this.stored = signal(stored);
    this.fileLimits = fileLimitsOf(schema);
  }

  readonly hasTooManyFiles = computed(() => {
    const { count, max } = this.schema['attachments'] ?? {};
    const kept = this.stored().filter(({ _destroy }) => !_destroy);
    return (
      this.files().length + kept.length > (count ?? Infinity) ||
      totalSize(this.files(), kept) > (max ?? Infinity)
    );
  });
  readonly isUploaded = computed(() => allUploaded(this.files()));
  readonly isUnsaved = computed(
    () =>
      this.changed() || this.files().length > 0 || this.stored().some(({ _destroy }) => _destroy),
  );

  isOn = (name: string): boolean => isOn(this.schema, name, this.values());

  toSend(): Values {
    const values = valuesToSend(this.schema, this.values());
    if (!('attachments' in values)) return values;
    return { ...values, attachments: filesToSend(this.files(), this.stored()) };
  }
}
