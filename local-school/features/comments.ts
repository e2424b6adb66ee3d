/*
 * Keeps the comments of each school in memory and answers requests to list, write and delete them.
 * Comments and replies share one array and one counter of ids; a reply differs only by its
 * `parent`. The sample comments of a section are written when it is first listed, so listing can
 * change the shared state.
 */
import { listFor, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import { daysFromNow } from '../records/samples.ts';
import { perSchool, type Account, type School } from '../records/schools.ts';

interface Comment {
  id: number;
  section: string;
  /** Id of the comment that this one replies to. */
  parent?: number;
  author: Account;
  body: string;
  created_at: string;
}

const BODIES = [
  'Is the second question meant to be answered in full sentences?',
  'Yes, two or three are enough.',
  'I found this page helpful: www.riverside.example/help/fractions',
  'Could you explain the last step again?\nI get 42 every time, but the book says 43.',
  'Thank you!',
  'Please write to homework@riverside.example if the file does not open.',
  'My printer is broken. May I hand it in on paper that I have written by hand, or should I ask a friend to print it for me?',
];

interface Threads {
  comments: Comment[];
  /** The ids of the sections that have their sample comments already. */
  filledSections: Set<string>;
  nextId: number;
}
const threadsOf = perSchool((): Threads => ({
  comments: [],
  filledSections: new Set(),
  nextId: 1,
}));

/** The comments of a section. Its id decides whether it starts with 40, 3 or no comments. */
function section(school: School, id: string): Comment[] {
  // The section is marked as filled so that its samples are written once. Samples that a user has
  // deleted therefore don't come back with the next request.
  const threads = threadsOf(school);
  if (!threads.filledSections.has(id)) {
    threads.filledSections.add(id);
    // Id 3 leaves 0 and gives 40 comments, id 4 gives 3 and id 5 gives none. An id that is not a
    // number leads to NaN, finds no entry and falls back to 0.
    const length = [40, 3, 0][Number(id) % 3] ?? 0;
    // Counts down from the oldest day, so ids and array order follow the time of writing. It stops
    // at 1 because `add` takes 0 days to mean now.
    for (let daysAgo = length; daysAgo > 0; daysAgo--) {
      const body = BODIES[daysAgo % BODIES.length];
      const comment = add(school, id, author(school, daysAgo), body, daysAgo);
      // The number of replies is the rest of `daysAgo` divided by 4: the comment from 3 days ago
      // gets three, with BODIES[1] to BODIES[3], and the one from 40 days ago gets none.
      for (let reply = 0; reply < daysAgo % 4; reply++)
        add(school, id, author(school, daysAgo + reply), BODIES[reply + 1], daysAgo, comment.id);
    }
  }
  // Ids start at 1, so a sample's parent id is never mistaken for a missing one.
  return threads.comments.filter((comment) => comment.section === id && !comment.parent);
}

/**
 * The index wraps around: with 5 accounts, index 7 gives the third account.
 */
const author = (school: School, index: number) => school.accounts[index % school.accounts.length];

function add(
  school: School,
  section: string,
  author: Account,
  body: string,
  daysAgo: number,
  parent?: number,
): Comment {
  const threads = threadsOf(school);
  // Samples are dated 16:20 on their day, while a comment that a user writes now passes 0 and gets
  // the current time.
  const written = daysAgo ? daysFromNow(-daysAgo, '16:20') : new Date();
  const comment = {
    id: threads.nextId++,
    section,
    parent,
    author,
    body,
    created_at: written.toISOString(),
  };
  threads.comments.push(comment);
  return comment;
}

/** Comments and replies. Only the author and the administrator can delete a comment. */
export const feature: Feature = ({ members }) => {
  // Both the `destroy` privilege in the records and the delete request use this rule, so the app
  // offers the deletion exactly where it is accepted.
  const mayDelete = (account: Account, { author }: Comment) =>
    account.user_id === author.user_id || account.rights.includes('administrator');

  const commentRecord = ({ school, account }: SchoolContext['var'], comment: Comment) => ({
    id: comment.id,
    user: comment.author.full_name,
    created_at: comment.created_at,
    body: comment.body,
    privileges: listFor(school, mayDelete(account, comment) ? ['destroy'] : []),
  });

  members.get('/api/comments', (c) => {
    const { comment_section_id, page } = c.req.query();
    const { school } = c.var;
    const newestFirst = section(school, comment_section_id ?? '').toReversed();
    return c.json({
      success: true,
      comments: listFor(
        school,
        pageOf(newestFirst, page, 15).map((comment) => {
          // Ids are unique within the school, so the parent's id is enough to find the replies
          // without comparing sections.
          const replies = threadsOf(school).comments.filter(({ parent }) => parent === comment.id);
          return {
            ...commentRecord(c.var, comment),
            replies_present: replies.length > 0,
            replies_count: replies.length,
          };
        }),
      ),
    });
  });

  members.get('/api/comments/replies', (c) => {
    const replies = threadsOf(c.var.school).comments.filter(
      ({ parent }) => parent === Number(c.req.query('id')),
    );
    return c.json({
      success: true,
      replies: listFor(
        c.var.school,
        replies.map((reply) => commentRecord(c.var, reply)),
      ),
    });
  });

  members.post('/api/comments', async (c) => {
    const { comment } = await c.req.json<{
      comment: {
        body: string;
        is_reply: boolean;
        comment_section_id: string | number;
        comment_id: '' | number;
      };
    }>();
    if (!comment.body.trim()) return c.json({ success: false, error: 'Please write something.' });
    const parent = comment.is_reply ? Number(comment.comment_id) : undefined;
    const { school, account } = c.var;
    // The parent can disappear between the moment the user opens the reply form and the moment the
    // reply arrives. Without this check the reply would be stored but not listed under a comment.
    if (parent && !threadsOf(school).comments.some(({ id }) => id === parent))
      return c.json({ success: false, error: 'This comment has been deleted.' });
    // The id can arrive as a number, but sections are compared with `===` as texts, so it is
    // converted first.
    add(school, String(comment.comment_section_id), account, comment.body, 0, parent);
    return c.json({ success: true });
  });

  members.delete('/api/comments/:id', (c) => {
    const threads = threadsOf(c.var.school);
    const id = Number(c.req.param('id'));
    const comment = threads.comments.find((comment) => comment.id === id);
    if (!comment || !mayDelete(c.var.account, comment)) return c.json({ success: false });
    // Replies go together with their comment. The filter builds a new array, so other code has to
    // read `threads.comments` afresh and not hold on to the old one.
    threads.comments = threads.comments.filter(
      (comment) => comment.id !== id && comment.parent !== id,
    );
    return c.json({ success: true });
  });
};
