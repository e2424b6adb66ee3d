import { computed, signal, WritableSignal } from '@angular/core';
import { allUploaded, StoredFile, totalSize } from '../core/files/attachment-field';
import { AttachmentFile } from '../core/files/attachment-file';
import { Texts } from '../core/texts/texts.service';
import { Faults, PlainForm } from '../core/ui/plain-form';
import { filesToSend } from './lost-reply';
import {
  Fault,
  faultsOf,
  fileLimitsOf,
  FormSchema,
  isEnabled,
  startValues,
  Values,
  valuesToSend,
  withDetails,
} from './schema-form';

/** The values, files and errors of a form that the server describes. `<schema-fields>` shows it. */
export class SchemaForm extends PlainForm<Values> {
  /** Files that the user has added. */
  readonly files = signal<readonly AttachmentFile[]>([]);
  /** Files that are already on the server. */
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
    const withMessages = ([name, faults]: [string, Fault[]]) => [
      name,
      faults.map(([key, values]) => texts.get(key, values)).join(' '),
    ];
    super(
      () => startValues(fields, values),
      (values) =>
        Object.fromEntries(
          Object.entries(faultsOf(fields, values)).map(withMessages),
        ) as Faults<Values>,
      (name) => fields[name].optional === false,
    );
    this.schema = fields;
    this.stored = signal(stored);
    this.fileLimits = fileLimitsOf(schema);
  }

  readonly hasTooManyFiles = computed(() => {
    const { count, max } = this.schema['attachments'] ?? {};
    const keptFiles = this.stored().filter(({ _destroy }) => !_destroy);
    return (
      this.files().length + keptFiles.length > (count ?? Infinity) ||
      totalSize(this.files(), keptFiles) > (max ?? Infinity)
    );
  });
  /** The editor is uploading an image. Until then, only this phone can show it. */
  readonly isImageUploading = signal(false);
  /** Whether the form can be sent: no upload is in flight, and none has failed. */
  readonly isUploaded = computed(() => !this.isImageUploading() && allUploaded(this.files()));
  readonly isUnsaved = computed(
    () =>
      this.changed() ||
      this.isImageUploading() ||
      this.files().length > 0 ||
      this.stored().some(({ _destroy }) => _destroy),
  );

  isEnabled = (name: string): boolean => isEnabled(this.schema, name, this.values());

  toSend(): Values {
    const values = valuesToSend(this.schema, this.values());
    if (!('attachments' in values)) return values;
    return { ...values, attachments: filesToSend(this.files(), this.stored()) };
  }
}
