/*
 * Lists announcements, shows one of them, and adds or deletes comments in place, so a later read
 * shows the change. The routes for a single announcement share find, which accepts an id with or
 * without the ending of the path.
 */
import { listFor, pageOf, type Feature } from '../feature.ts';
import { comment, newsOf } from '../records/news.ts';
import type { School } from '../records/schools.ts';

/** Announcements. All users can comment on them, and delete their own comments. */
export const feature: Feature = ({ members }) => {
  // parseInt stops at the first sign that is not a digit, so "12.json" gives 12, where Number
  // would give NaN.
  const find = (school: School, id: string) =>
    newsOf(school).find((announcement) => announcement.id === parseInt(id));

  members.get('/api/news.json', (c) => {
    const news = pageOf(newsOf(c.var.school), c.req.query('page'));
    return c.json({
      // Only the first page has this field.
      ...(c.req.query('page') === '1' && { success: true }),
      news: listFor(
        c.var.school,
        news.map(({ id, title, content, created_at }) => ({ id, title, content, created_at })),
      ),
    });
  });

  members.get('/api/news/:file{[0-9]+\\.json}', (c) => {
    const news = find(c.var.school, c.req.param('file'));
    if (!news) return c.json({ success: false, error: 'It is gone.' });
    // Both lists go through listFor in the same way and then replace the raw ones in the reply;
    // the stored announcement is not changed.
    const [attachments, comments] = [news.attachments, news.comments].map((list) =>
      listFor<object>(c.var.school, list),
    );
    return c.json({ success: true, news: { ...news, attachments, comments } });
  });

  members.post('/api/news/:id/add_comment.json', (c) => {
    const news = find(c.var.school, c.req.param('id'));
    const text = c.req.query('content');
    // Text of nothing but spaces is refused, but accepted text is stored with the spaces around
    // it.
    if (!news || !text?.trim()) return c.json({ success: false, error: 'Nothing to add.' });
    news.comments.push(comment(c.var.account, text));
    return c.json({ success: true });
  });

  members.delete('/api/news/:id/delete_comment.json', (c) => {
    const news = find(c.var.school, c.req.param('id'));
    // Undefined without an announcement and -1 without a match. Both must be ruled out below, as
    // splice with -1 would delete the last comment. The author is part of the test, so a comment
    // by somebody else is not found.
    const index = news?.comments.findIndex(
      ({ id, author_id }) =>
        id === Number(c.req.query('comment_id')) && author_id === c.var.account.user_id,
    );
    // The reply is always the same. The app loads the comments again to see the result.
    if (news && index !== undefined && index >= 0) news.comments.splice(index, 1);
    return c.json({});
  });
};
