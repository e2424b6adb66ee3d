/*
 * Answers as the partner service does: whether a user has it, a token to enter with, sample tasks,
 * a PDF and a page that shows what the app has handed over. It keeps no state of its own and reads
 * `users` at each request, so changes to that set take effect at once.
 */
import { Hono } from 'hono';
import { pdf } from './assets.ts';

/** The partner learning service. `users` are the ids of the users for whom the school has enabled it. */
export function partnerService(users: Set<string>): Hono {
  const server = new Hono();
  server.get('/api/v1/auths/pluginStatus', (c) =>
    c.json({ plugin_status: users.has(c.req.query('user_id') ?? '') }),
  );
  server.post('/api/v1/auths/getToken', async (c) => {
    const { user_id, student_id } = await c.req.json<{ user_id: unknown; student_id?: unknown }>();
    // The app may send the id as a number, while the set holds texts: 17 has to become "17" to be
    // found. A refusal has status 200, too.
    if (!users.has(String(user_id))) return c.json({ data: { Status: 'FAILED' } });
    return c.json({
      data: {
        Status: 'SUCCESS',
        AccessTokenEncrypted: btoa(JSON.stringify({ user_id, student_id })),
        AccessTokenSignature: 'c2lnbmVkIQ==',
      },
    });
  });
  server.get('/api/v1/auths/todoApi', (c) =>
    c.json({
      data: {
        Status: 'SUCCESS',
        ScheduledTest: [{ title: 'Fractions' }, { title: 'The water cycle' }],
        Assignments: [{ title: 'My summer, in ten sentences' }],
        Meetings: [],
      },
    }),
  );
  server.get('/integration_doc.pdf', (c) =>
    c.body(pdf('Lumora at your school'), 200, { 'Content-Type': 'application/pdf' }),
  );
  server.get('/v1/applinks', (c) => {
    // Without `data`, the page shows an empty object. Text that is not JSON makes the request
    // fail.
    const handOver = JSON.parse(c.req.query('data') ?? '{}') as object;
    return c.text(`Lumora opens with\n${JSON.stringify(handOver, null, 2)}`);
  });
  return server;
}
