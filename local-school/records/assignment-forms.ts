/*
 * Describes the assignment and answer forms as data, and works out which files a record has after
 * such a form was saved. The description of the assignment form depends on the school, while that
 * of the answer form is the same for all. Both forms send their files as `SentFile` entries, which
 * `updatedFiles` applies to the stored ones.
 */
import type { StoredFile } from './assignments.ts';
import type { School } from './schools.ts';
import { fileUrl } from '../servers/bucket.ts';

/** Fields that a school has added to the form. The app sorts them by `priority`. */
export const ADDITIONAL_FIELDS = [
  { id: 5, type: 'text_area', label: 'Notes for parents', is_mandatory: false, priority: 5 },
  { id: 1, type: 'text_field', label: 'Room', is_mandatory: true, priority: 1 },
  {
    id: 2,
    type: 'select_box',
    label: 'Term',
    is_mandatory: false,
    priority: 2,
    options: ['Autumn', 'Spring', 'Summer'],
  },
  {
    id: 3,
    type: 'radio_button',
    label: 'Group work',
    is_mandatory: false,
    priority: 3,
    options: ['alone', 'in pairs'],
  },
  { id: 4, type: 'date', label: 'Presentation', is_mandatory: false, priority: 4 },
];

/**
 * Both forms spread this and add what differs. Spreading copies only the top level, so `items`
 * remains one object that both share: changing it in place for one form changes it for the other.
 */
const FILES = {
  type: 'array',
  optional: true,
  count: 5,
  max: 10_485_760,
  items: {
    attachment: {
      max: 5_242_880,
      mime_types: ['image/png', 'image/jpeg', 'application/pdf', 'text/plain'],
    },
  },
};

/** The fields of the assignment form. Hilltop's server is older: it has no level and no additional fields. */
export function schemaFor({ client_id }: School) {
  // Spreading `false` adds nothing, so for this school the keys `level` and `additional_details`
  // are missing altogether rather than undefined.
  const isOlder = client_id === 'hilltop';
  // Ties a field to the value that another field must have. Each field names only its direct
  // parent, which makes chains: `maximum_mark` needs `evaluation_type` to be 0 (marks), which
  // needs `enable_evaluation`, which needs `enable_submission`. The 0 is kept, because a default
  // value replaces only undefined.
  const when = (parent: string, parent_condition: unknown = true) => ({ parent, parent_condition });
  return {
    subject_id: { type: 'integer', optional: false, label: 'Subject' },
    title: { type: 'text', optional: false, min: 3, max: 120, label: 'Title' },
    content: { type: 'text', optional: false, min: 10, max: 60_000, label: 'Content' },
    attachments: { ...FILES, label: 'Attachment' },
    student_ids: { type: 'array', optional: false, label: 'Students' },
    ...(!isOlder && {
      level: {
        type: 'select',
        optional: true,
        label: 'Level',
        options: ['Basic', 'Usual', 'Advanced'],
      },
    }),
    enable_submission: { type: 'boolean', default: true, label: 'Enable submission' },
    is_online: {
      type: 'boolean',
      default: true,
      optional: false,
      label: 'Submission type',
      items: [
        { name: 'online', value: true },
        { name: 'offline', value: false },
      ],
      ...when('enable_submission'),
    },
    enable_due_date: { type: 'boolean', default: false, label: 'Enable due date' },
    duedate: {
      type: 'date_time',
      optional: false,
      label: 'Due date',
      ...when('enable_due_date'),
    },
    late_submission: {
      type: 'boolean',
      optional: true,
      label: 'Allow late submission',
      ...when('enable_due_date'),
    },
    enable_evaluation: {
      type: 'boolean',
      optional: true,
      label: 'Enable evaluation',
      ...when('enable_submission'),
    },
    evaluation_type: {
      type: 'integer',
      optional: false,
      label: 'Evaluation type',
      items: [
        { name: 'Marks', value: 0 },
        { name: 'Grade', value: 1 },
      ],
      ...when('enable_evaluation'),
    },
    maximum_mark: {
      type: 'integer',
      optional: false,
      min: 1,
      max: 100,
      label: 'Maximum mark',
      ...when('evaluation_type', 0),
    },
    enable_comments: { type: 'boolean', optional: true, label: 'Enable comments' },
    schedule_publish: { type: 'boolean', optional: true, label: 'Schedule publish' },
    scheduled_at: {
      type: 'date_time',
      optional: false,
      label: 'Scheduled at',
      ...when('schedule_publish'),
    },
    is_published: { type: 'boolean', optional: true },
    redactor_to_update: { type: 'array', optional: true },
    redactor_to_delete: { type: 'array', optional: true },
    ...(!isOlder && {
      additional_details: { type: 'array', optional: true, count: 10, items: ADDITIONAL_FIELDS },
    }),
  };
}

/**
 * `count` comes after the spread, so an answer takes 3 files instead of 5.
 */
export const answerSchema = {
  title: { type: 'text', optional: false, min: 3, max: 120, label: 'Title' },
  content: { type: 'text', optional: false, min: 10, max: 60_000, label: 'Content' },
  attachments: { ...FILES, count: 3, label: 'Attachment' },
  redactor_to_update: { type: 'array', optional: true },
  redactor_to_delete: { type: 'array', optional: true },
};

/**
 * One change to the files of a record. An entry with `attachment` adds a file, one with `id` and
 * `_destroy` removes a stored file, and one with all three replaces it under a new id. An `id`
 * alone changes nothing.
 */
export interface SentFile {
  id?: number;
  _destroy?: boolean;
  attachment?: {
    attachment_name: string;
    attachment_type: string;
    attachment_size: number;
    /**
     * The place in the bucket. It is turned into a link when the file is stored, and the path
     * itself is not kept.
     */
    attachment_path: string;
  };
}

/**
 * One counter for the files of all schools, and for assignments and answers alike. It lives in
 * memory and starts again at 1 with the program; the files of the sample assignments have ids from
 * 100000, out of its way. For example, if files 100000 and 100001 are stored and the form removes
 * the first and adds one, `updatedFiles` returns 100001 and then the new file 1. It returns a new
 * list, which the caller has to put into the record.
 */
let nextFile = 1;

/** Returns the files of a record after a form was saved. Files that the form doesn't mention stay. */
export const updatedFiles = (
  school: School,
  stored: StoredFile[],
  sent: SentFile[] = [],
): StoredFile[] => [
  ...stored.filter((file) => !sent.some(({ id, _destroy }) => id === file.id && _destroy)),
  ...sent.flatMap(({ attachment }) =>
    attachment
      ? {
          id: nextFile++,
          attachment_name: attachment.attachment_name,
          attachment_type: attachment.attachment_type,
          attachment_size: attachment.attachment_size,
          attachment_url: fileUrl(school, attachment.attachment_path),
        }
      : [],
  ),
];
