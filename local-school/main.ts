import { serve } from '@hono/node-server';
import { createApp } from './app.ts';

serve({ fetch: createApp().fetch, port: Number(process.env.SCHOOL_PORT), hostname: '127.0.0.1' });
