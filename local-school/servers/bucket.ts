import { Hono } from 'hono';
import { randomUUID } from 'node:crypto';
import { perSchool, type School } from '../records/schools.ts';

interface StoredFile {
  /** The names of the upload form's fields, in their order. */
  parts: string[];
  file: File;
}

/** A school's uploaded files by their key, and its upload policies by their signature. */
export const bucketOf = perSchool(() => ({
  files: new Map<string, StoredFile>(),
  policies: new Map<string, { document: string; maxSize: number }>(),
}));

/** The address of an uploaded file. `path` is the `attachment_path` that the app has sent. */
export const fileUrl = ({ client_id }: School, path: string): string =>
  `/local/bucket/${client_id}/${encodePath(path)}`;

const encodePath = (path: string) => path.split('/').map(encodeURIComponent).join('/');

/** Creates the form fields that allow the app to upload a file. */
export function signPolicy(school: School, acl: 'private' | 'public-read') {
  const maxSize = 5_242_880;
  const document = btoa(
    JSON.stringify({ conditions: [{ acl }, ['starts-with', '$key', 'temp/']] }),
  );
  const signature = randomUUID();
  bucketOf(school).policies.set(signature, { document, maxSize });
  return {
    upload_url: `/local/bucket/${school.client_id}`,
    AWSAccessKeyId: 'LOCALSCHOOL',
    acl,
    success_action_status: '201',
    policy_document: document,
    upload_signature: signature,
    max_file_size: maxSize,
    permitted_file_types: 'image/*, application/pdf, text/plain',
  };
}

const xml = { 'Content-Type': 'application/xml' };
const refusal = (code: string) => `<?xml version="1.0"?><Error><Code>${code}</Code></Error>`;

/** The schools' file storage. It checks the signature of an upload, but no account. */
export function bucketServer(schools: School[]): Hono {
  const server = new Hono();
  const find = (identity: string) => schools.find(({ client_id }) => client_id === identity);

  server.post('/:school', async (c) => {
    const school = find(c.req.param('school'));
    if (!school) return c.body(refusal('NoSuchBucket'), 404, xml);
    const form = [...(await c.req.formData())];
    const [[, file] = []] = form.filter(([name]) => name === 'file');
    const field = (name: string) => form.find(([key]) => key === name)?.[1] as string | undefined;
    const { files, policies } = bucketOf(school);
    const policy = policies.get(field('signature') ?? '');
    const key = field('key');

    if (!policy || policy.document !== field('policy'))
      return c.body(refusal('SignatureDoesNotMatch'), 403, xml);
    // The file must be the last field, because real storage ignores all fields after it.
    if (!key?.startsWith('temp/') || !(file instanceof File) || form.at(-1)?.[0] !== 'file')
      return c.body(refusal('InvalidArgument'), 400, xml);
    if (file.size > policy.maxSize) return c.body(refusal('EntityTooLarge'), 400, xml);

    files.set(key, { file, parts: form.map(([name]) => name) });
    if (field('success_action_status') !== '201') return c.body(null, 204);
    return c.body(
      `<?xml version="1.0"?><PostResponse><Key>${encodePath(key)}</Key></PostResponse>`,
      201,
      xml,
    );
  });

  server.get('/:school/:key{.+}', async (c) => {
    const school = find(c.req.param('school'));
    const stored = school && bucketOf(school).files.get(c.req.param('key'));
    if (!stored) return c.body(refusal('NoSuchKey'), 404, xml);
    const { file } = stored;
    const headers = {
      'Content-Type': file.type || 'application/octet-stream',
      'Accept-Ranges': 'bytes',
    };
    const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('Range') ?? '') ?? [];
    if (!first) return c.body(await file.arrayBuffer(), 200, headers);
    const part = file.slice(Number(first), last ? Number(last) + 1 : undefined);
    const range = `bytes ${first}-${Number(first) + part.size - 1}/${file.size}`;
    return c.body(await part.arrayBuffer(), 206, { ...headers, 'Content-Range': range });
  });
  return server;
}
