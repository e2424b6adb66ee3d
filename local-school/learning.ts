import { Hono } from 'hono';
import { randomUUID } from 'node:crypto';

/** The learning service, with tokens of its own. Its courses come with the pages that show them. */
export function learningService(): Hono {
  const sessions: { user: string; access_token: string; refresh_token: string }[] = [];
  const open = (user: string) => {
    const tokens = { access_token: randomUUID(), refresh_token: randomUUID() };
    sessions.push({ user, ...tokens });
    return tokens;
  };

  const server = new Hono();
  server.get('/api/v3/app_login', (c) => {
    // The mobile token is the user's name, to keep things simple.
    const user = c.req.header('MobileToken');
    if (!user || !c.req.header('ClientId')) return c.json({ error: 'unknown app' }, 403);
    const { access_token: token, refresh_token } = open(user);
    return c.json({ access_token: { token, refresh_token } });
  });

  server.post('/api/v3/oauth/token', async (c) => {
    const grant = await c.req.json<{ grant_type: string; refresh_token: string | null }>();
    const session = sessions.findIndex(
      ({ refresh_token }) => refresh_token === grant.refresh_token,
    );
    if (grant.grant_type !== 'refresh_token' || session < 0)
      return c.json({ error: 'invalid_grant' }, 400);
    // Each one is good for one renewal.
    const [{ user }] = sessions.splice(session, 1);
    return c.json(open(user));
  });

  server.get('/api/v3/me', (c) => {
    const session = sessions.find(
      ({ access_token }) => c.req.header('Authorization') === `Bearer ${access_token}`,
    );
    if (!session) return c.json({ error: 'token expired' }, 401);
    const { user } = session;
    return c.json({ user: { id: user, role: user === 'teacher' ? 'Instructor' : 'Learner' } });
  });

  return server;
}
