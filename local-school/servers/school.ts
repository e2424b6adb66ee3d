/*
 * Puts the API of the schools together from the feature files, which are imported once when this
 * module loads. A request passes the directory, then the check of the school, the open routes, the
 * check of the account, and last the members' routes. That order of registration decides what each
 * route may expect in `c.var`.
 */
import { Hono } from 'hono';
import { readdirSync } from 'node:fs';
import { directory } from './directory.ts';
import type { Env, Feature } from '../feature.ts';
import type { School } from '../records/schools.ts';

// Loads all files of the folder, so that nobody has to register a new feature.
const features = await Promise.all(
  readdirSync(new URL('../features/', import.meta.url))
    .filter((file) => !file.includes('.test.'))
    .map(async (file) => {
      const { href } = new URL(`../features/${file}`, import.meta.url);
      const module = (await import(/* @vite-ignore */ href)) as { feature: Feature };
      return module.feature;
    }),
);

/** The API of all schools. The header `X-Client` of a request names the school. */
export function schoolServer(schools: School[]): Hono<Env> {
  const open = new Hono<Env>();
  const members = new Hono<Env>();
  // Features must register before the two `route` calls below, which copy the routes present at
  // that time.
  for (const feature of features) feature({ open, members });

  const server = new Hono<Env>();
  server.route('/api', directory(schools));
  server.use(async (c, next) => {
    // The semicolon is required: "identity=abc;" gives "abc", but without it no school is found.
    const identity = /identity=(.*?);/.exec(c.req.header('X-Client') ?? '')?.[1];
    const school = schools.find((school) => school.client_id === identity);
    if (!school) return c.json({ error: 'unknown school' }, 404);
    c.set('school', school);
    return next();
  });
  server.route('/', open);
  server.use(async (c, next) => {
    // "Bearer token=abc;student_id=12;" gives "abc" and "12"; the student may be left out.
    const [, token, studentId] =
      /^Bearer token=([^;]*);(?:student_id=(\d+);)?$/.exec(c.req.header('Authorization') ?? '') ??
      [];
    const account = c.var.school.accounts.find((account) => account.access_token === token);
    // Without a student in the header, the account's first one is meant, or none if it has no
    // students. A student who is named must belong to the account.
    const student = studentId ? Number(studentId) : account?.students[0]?.id;
    if (!account || (studentId && !account.students.some(({ id }) => id === student)))
      return c.json({ error: 'not signed in' }, 403);
    c.set('account', account);
    c.set('studentId', student);
    return next();
  });
  server.route('/', members);
  return server;
}
