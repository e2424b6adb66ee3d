/*
 * Serves the app on this machine only, at port 3000 unless `SCHOOL_PORT` is set.
 */
import { serve } from '@hono/node-server';
import { createApp } from './app.ts';

serve({
  fetch: createApp().fetch,
  port: Number(process.env.SCHOOL_PORT ?? 3000),
  hostname: '127.0.0.1',
});
