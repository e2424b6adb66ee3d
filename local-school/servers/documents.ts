import { Hono } from 'hono';
import { getCookie } from 'hono/cookie';
import { randomUUID } from 'node:crypto';
import { pdf } from './assets.ts';

const sessions = new Set<string>();

/** The link to a PDF, for example a receipt. The PDF opens only if the request has the session id as a cookie. */
export function documentLink(name: string) {
  const session_id = randomUUID();
  sessions.add(session_id);
  return { url: `/local/documents/${encodeURIComponent(name)}.pdf`, session_id };
}

export const documents = new Hono().get('/:name', (c) =>
  sessions.has(getCookie(c, '_lowtjm_ikcajas_') ?? '')
    ? c.body(pdf(c.req.param('name')), 200, { 'Content-Type': 'application/pdf' })
    : c.text('Please sign in.', 403),
);
