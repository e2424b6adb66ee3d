import { serveStatic } from '@hono/node-server/serve-static';
import type { HttpBindings } from '@hono/node-server';
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import { readFileSync } from 'node:fs';
import type { BuildSettings } from '../src/app/core/settings/build-settings.ts';
import { insertSettings } from '../tools/build-settings.ts';
import { assets } from './servers/assets.ts';
import { bucketServer } from './servers/bucket.ts';
import { documents } from './servers/documents.ts';
import { examPages } from './servers/exams.ts';
import { Faults, type Fault } from './faults.ts';
import { learningService } from './servers/learning.ts';
import { partnerService } from './servers/partner.ts';
import { paymentPage } from './servers/payments.ts';
import { schoolServer } from './servers/school.ts';
import { createSchools } from './records/schools.ts';

const BUILD = 'dist/app/browser';

/**
 * Creates all servers that the app talks to, with new data: each browser test has its own servers.
 * If settings are given, the built app is served, too, and uses these settings.
 */
export function createApp(settings?: BuildSettings) {
  const schools = createSchools();
  const faults = new Faults();
  /** User ids that the partner service knows. */
  const partnerUsers = new Set(
    schools[0].accounts
      .filter(({ username }) => ['admin', 'guardian'].includes(username))
      .map(({ user_id }) => String(user_id)),
  );

  const app = new Hono<{ Bindings: HttpBindings }>({
    // Some addresses that the app builds have a double slash. The real servers accept them, too.
    getPath: (request) => new URL(request.url).pathname.replace(/\/{2,}/g, '/'),
  });
  app.post('/local/faults', async (c) => {
    faults.add(await c.req.json<Fault>());
    return c.json({ ok: true });
  });
  app.delete('/local/faults', (c) => {
    faults.clear();
    return c.json({ ok: true });
  });
  app.use('/local/*', cors(), faults.middleware);
  app.route('/local/assets', assets);
  app.route('/local/bucket', bucketServer(schools));
  app.route('/local/documents', documents);
  app.route('/local/exams', examPages(schools));
  app.route('/local/learning', learningService(schools));
  app.route('/local/school', schoolServer(schools));
  app.route('/local/partner', partnerService(partnerUsers));
  app.route('/local/payments', paymentPage(schools));
  app.all('/local/*', (c) => c.notFound());

  if (settings) {
    const page = insertSettings(readFileSync(`${BUILD}/index.html`, 'utf8'), settings);
    app.get('/', (c) => c.html(page));
    app.use(serveStatic({ root: BUILD }));
    // A path with a dot is a file: if it is missing, the reply must be a 404 and not the page.
    app.get('*', (c) => (c.req.path.includes('.') ? c.notFound() : c.html(page)));
  }
  return { fetch: app.fetch, settings, schools, faults, partnerUsers };
}
