/*
 * Answers the requests an app makes before sign-in: which languages exist and which schools match
 * a search. Both routes pass the same header check first.
 */
import { Hono, type MiddlewareHandler } from 'hono';
import type { School } from '../records/schools.ts';

/**
 * The first entry is also sent as the default locale, so the order matters.
 */
const LANGUAGES = [
  { name: 'English', code: 'en', rtl: false },
  { name: 'العربية', code: 'ar', rtl: true },
  { name: 'Français', code: 'fr', rtl: false },
];

/**
 * Looks at the form of the token only; upper-case digits or hyphens lead to 401.
 */
const fromTheApp: MiddlewareHandler = (c, next) =>
  /^Bearer [0-9a-f]{32}$/.test(c.req.header('Authorization') ?? '')
    ? next()
    : Promise.resolve(c.json({ error: 'not the app' }, 401));

/** The server of the school group: it lists the schools and languages, and needs no account. */
export function directory(schools: School[]): Hono {
  const server = new Hono();
  server.get('/locales/available_languages', fromTheApp, (c) =>
    c.json({ locales: LANGUAGES, default_locale: LANGUAGES[0] }),
  );
  server.get('/schools/search', fromTheApp, (c) => {
    const key = (c.req.query('key') ?? '').toLowerCase();
    // Title and domain are searched as one lower-case text, so "HILL" finds "Hilltop Academy".
    const found = schools.filter(({ title, domain }) =>
      `${title} ${domain}`.toLowerCase().includes(key),
    );
    return c.json({
      schools: found.map(({ id, client_id, title, domain, locale }) => ({
        id,
        client_id,
        school_title: title,
        domain,
        locale,
        logo_thumb_url: `/local/assets/${client_id}/logo.svg`,
        logo_profile_url: `/local/assets/${client_id}/logo.svg`,
        cover_url: `/local/assets/${client_id}/cover.svg`,
      })),
    });
  });
  return server;
}
