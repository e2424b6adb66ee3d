/*
 * Handles uploads in two steps: the first hands out a signed policy for the school's bucket, the
 * second registers a picture that is already there and returns its link. The bucket's `files` tie
 * the steps together, because a picture is accepted only once its path is among them. Registered
 * pictures are kept in one list per school.
 */
import type { Feature } from '../feature.ts';
import { perSchool } from '../records/schools.ts';
import { bucketOf, fileUrl, signPolicy } from '../servers/bucket.ts';

/** The kinds of records that can have attachments. */
const GROUPS = [
  'message_attachment',
  'assignment',
  'assignment_answer_attachment',
  'leave_attachment',
  'visitor_record',
];

interface Attachment {
  attachment_name: string;
  attachment_type: string;
  attachment_size: number;
  attachment_path: string;
}

const imagesOf = perSchool((): Attachment[] => []);

/** Permissions to upload files, and the pictures inside formatted texts. */
export const feature: Feature = ({ members }) => {
  members.get('/api/schools/s3_upload_policy', (c) => {
    const { model_name = '', is_public } = c.req.query();
    if (!GROUPS.includes(model_name)) return c.json({ success: false });
    // Only the exact text `true` makes the policy public; a missing value means private.
    const acl = is_public === 'true' ? 'public-read' : 'private';
    const policy = signPolicy(c.var.school, acl);
    // Older servers misspell the field.
    const isOld = c.var.school.client_id === 'hilltop';
    return c.json(isOld ? { succes: true, policy } : { success: true, policy });
  });

  members.post('/api/redactor/post_upload', async (c) => {
    const { redactor } = await c.req.json<{ redactor: { images: { attachment: Attachment }[] } }>();
    const [{ attachment }] = redactor.images;
    const { school } = c.var;
    if (!bucketOf(school).files.has(attachment.attachment_path))
      return c.json({ error: 'upload failure', error_message: 'The picture has not arrived.' });
    // `push` returns the new length, so ids count up from 1 in each school.
    const id = imagesOf(school).push(attachment);
    return c.json({ id, filelink: fileUrl(school, attachment.attachment_path) });
  });
};
