import type { Feature } from '../feature.ts';
import { mobileTokenOf } from '../records/learners.ts';

/** The address and the keys of the learning service, for users who can use it. */
export const feature: Feature = ({ members }) => {
  members.post('/api/learn_auth/', (c) => {
    const { school, account, studentId } = c.var;
    if (school.client_id === 'hilltop') return c.json({ success: false });
    if (account.username === 'gate') return c.json({ error: 'not allowed' }, 403);
    return c.json({
      // Some schools leave out the slash at the end.
      learn_url: school.client_id === 'alnoor' ? '/local/learning' : '/local/learning/',
      client_id: `app-of-${school.client_id}`,
      mobile_token: mobileTokenOf(school, account, studentId),
    });
  });
};
