import { serve } from '@hono/node-server';
import { createApp } from './app.ts';
import { PASSWORD, sampleAccounts } from './schools.ts';

serve({ fetch: createApp().fetch, port: 3000, hostname: '127.0.0.1' }, () => {
  const accounts = sampleAccounts.map(({ username, who }) => `  ${username.padEnd(10)} ${who}`);
  console.log(`Sign in with the password "${PASSWORD}" as\n${accounts.join('\n')}`);
});
