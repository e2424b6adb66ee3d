/*
 * Plays the learning service for courses, lectures, quizzes, posts and notes, with records kept in
 * memory per school. Hono runs handlers in the order of registration, so the routes above the
 * token check answer without a token, and everything below it finds the learner in `c.var`. Under
 * `/api/v3`, further middleware adds the course and then the lecture, on which the later handlers
 * rely. Handlers change the arrays, maps and sets from `recordsOf` in place, so the next request
 * sees the change.
 */
import { Hono, type Context } from 'hono';
import { stream } from 'hono/streaming';
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { pageOf } from '../feature.ts';
import { photo } from '../pictures/scene.ts';
import { courses, withDescendants, type Course, type Lecture } from '../records/courses.ts';
import {
  discussedLecture,
  learnerOf,
  lectures,
  recordsOf,
  type Contribution,
  type Learner,
  type Note,
} from '../records/learners.ts';
import type { School } from '../records/schools.ts';

interface Env {
  Variables: { learner: Learner; course: Course; lecture: Lecture };
}

/**
 * In milliseconds: 600,000, which is ten minutes.
 */
const TOKEN_LIFETIME = 10 * 60_000;
const VIDEO = readFileSync(new URL('../pictures/lesson.mp4', import.meta.url));

/**
 * Each learner has at most one entry in `votes`, 1 or -1. Votes of 1, 1 and -1 give a value of 1
 * and a count of 3. `vote` is the asking learner's own, or 0 without one.
 */
const votesOf = ({ votes }: Contribution, { id }: Learner) => ({
  value: [...votes.values()].reduce<number>((sum, vote) => sum + vote, 0),
  count: votes.size,
  vote: votes.get(id) ?? 0,
});

const contributionRecord = (entry: Contribution, learner: Learner) => ({
  id: entry.id,
  user_id: entry.author.id,
  user: {
    name: entry.author.name,
    role: entry.author.role === 'Instructor' ? 'instructor' : 'learner',
  },
  body: entry.body,
  votes: votesOf(entry, learner),
});

/** The reply to a text that the service rejects. */
const refusal = (...body: string[]) => ({ errors: { body } });

/** The learning service: courses, lectures and their discussions. It has its own tokens. */
export function learningService(schools: School[]): Hono<Env> {
  // Access tokens are checked against this list, and refresh tokens are exchanged in it. A session
  // leaves it only when its refresh token is used.
  const sessions: { learner: Learner; access: string; refresh: string; expires: number }[] = [];
  const startSession = (learner: Learner) => {
    const session = { learner, access: randomUUID(), refresh: randomUUID() };
    sessions.push({ ...session, expires: Date.now() + TOKEN_LIFETIME });
    return { access_token: session.access, refresh_token: session.refresh };
  };
  /** The open quizzes, by the key in their address. A quiz runs in a frame, which sends no token. */
  const quizzes = new Map<string, { learner: Learner; quiz: Lecture }>();

  const server = new Hono<Env>();
  server.get('/api/v3/app_login', (c) => {
    const learner = learnerOf(schools, c.req.header('MobileToken'));
    // The app logs in with its school token in `MobileToken`. `ClientId` only has to be there; its
    // value is not compared.
    if (!learner || !c.req.header('ClientId')) return c.json({ message: 'Unknown app' }, 403);
    const { access_token: token, refresh_token } = startSession(learner);
    return c.json({ access_token: { token, refresh_token } });
  });

  server.post('/api/v3/oauth/token', async (c) => {
    const grant = await c.req.json<{ grant_type: string; refresh_token: string | null }>();
    // Expiry is not checked here, because an app refreshes just when its access token has run out.
    // A refresh token of null matches no session and ends in `invalid_grant`.
    const session = sessions.findIndex(({ refresh }) => refresh === grant.refresh_token);
    if (grant.grant_type !== 'refresh_token' || session < 0)
      return c.json({ error: 'invalid_grant' }, 400);
    // A refresh token works only once.
    const [{ learner }] = sessions.splice(session, 1);
    return c.json(startSession(learner));
  });

  server.get('/pictures/:name', (c) =>
    c.body(photo(parseInt(c.req.param('name'))), 200, { 'Content-Type': 'image/svg+xml' }),
  );
  server.get('/videos/:kind', (c) => {
    const kind = c.req.param('kind');
    // Apart from "missing", every kind gets the same film; "slow" only stretches the delivery.
    if (kind === 'missing') return c.notFound();
    c.header('Content-Type', 'video/mp4');
    c.header('Content-Length', String(VIDEO.length));
    return stream(c, async (file) => {
      // Rounding up keeps the film to 20 parts at most: 1,010 bytes make 19 parts of 51 and a last
      // one of 41. With 100 ms after each part, a slow film takes about two seconds.
      const part = Math.ceil(VIDEO.length / 20);
      for (let start = 0; start < VIDEO.length; start += part) {
        await file.write(VIDEO.subarray(start, start + part));
        if (kind === 'slow') await file.sleep(100);
      }
    });
  });

  // The `text` goes into the page as markup, without escaping, so callers must pass finished HTML.
  const quizPage = (c: Context<Env>, text: string) =>
    c.html(
      `<meta name="viewport" content="width=device-width"><body style="font: 1rem sans-serif; padding: 1rem">${text}`,
    );
  server.get('/quizzes/:key', (c) => {
    if (!quizzes.has(c.req.param('key'))) return c.notFound();
    return quizPage(
      c,
      `<h1>Test yourself</h1><form method="post"><p>How long does light need from the sun?</p>
      <label><input type="radio" name="answer" value="8"> 8 minutes</label><br>
      <label><input type="radio" name="answer" value="80"> 80 minutes</label><p><button>Hand in</button></form>`,
    );
  });
  // The form has no action, so it posts to the address it came from, and the key alone tells who
  // answers which quiz. The answer itself is not read: handing in completes the quiz.
  server.post('/quizzes/:key', (c) => {
    const entry = quizzes.get(c.req.param('key'));
    if (!entry) return c.notFound();
    // The key "learner lecture", such as "7 42", must be built as in `/topics` and
    // `/update_progress`, or the quiz would not show as completed. Handing in twice changes
    // nothing, because it is a set.
    recordsOf(entry.learner.school).completed.add(`${entry.learner.id} ${entry.quiz.id}`);
    return quizPage(c, '<h1>Thank you</h1><p>Your answers have been handed in.</p>');
  });

  // Applies to the routes registered below it. Pictures, videos and quizzes stand above, since
  // they are requested without a token; moving them down would make them answer 401.
  server.use(async (c, next) => {
    const token = c.req.header('Authorization');
    const session = sessions.find(({ access }) => token === `Bearer ${access}`);
    // An expired session stays in the list, so that its refresh token can still be exchanged.
    if (!session || session.expires < Date.now()) return c.json({ message: 'Token expired' }, 401);
    c.set('learner', session.learner);
    return next();
  });

  server.get('/pages/:id', (c) => {
    // An id that is not a number becomes NaN, which equals no id, so it ends in 404 like an
    // unknown one.
    const lecture = lectures.find(({ id }) => id === Number(c.req.param('id')));
    if (!lecture?.page) return c.notFound();
    return c.html(
      `<!doctype html><html><head><title>${lecture.name}</title><style>h1 { color: #0b5c6b }</style></head><body>${lecture.page}</body></html>`,
    );
  });

  server.route('/api/v3', api(quizzes));
  return server;
}

/**
 * Builds the routes under `/api/v3`. It shares the `quizzes` map with its caller: `/embed` adds
 * the keys here, and the quiz pages outside look them up.
 */
function api(quizzes: Map<string, { learner: Learner; quiz: Lecture }>) {
  const server = new Hono<Env>();
  // A missing `body` counts as empty text, which `errorIn` then refuses.
  const bodyOf = async (c: Context<Env>) => (await c.req.json<{ body?: string }>()).body ?? '';
  // Returns the reason for a refusal, or undefined for a text that may be stored. Blanks are
  // trimmed only for the first test and count towards the length: 1000 characters pass, 1001 do
  // not.
  const errorIn = (text: string) =>
    text.trim()
      ? text.length > 1000
        ? 'is too long'
        : undefined
      : 'Please write more than blanks.';

  server.get('/me', (c) => {
    const { id, name, role } = c.var.learner;
    return c.json({ user: { id, name, role } });
  });

  server.get('/courses/:kind{teaching|learning}', (c) => {
    const { learner } = c.var;
    const isTeacher = learner.role === 'Instructor';
    // The list is filled only if the question fits the role. An instructor who asks for "learning"
    // gives `false === true`, so the list is empty; any other role gets the courses there.
    const listed = (c.req.param('kind') === 'teaching') === isTeacher ? courses : [];
    return c.json({
      courses: listed.map(({ id, name, code, topics }) => ({
        id,
        name,
        code,
        counts: { topics: topics.length },
        images: { thumbnail: `/local/assets/photos/${id}.svg` },
      })),
    });
  });

  server.use('/courses/:course/*', async (c, next) => {
    const course = courses.find(({ id }) => id === Number(c.req.param('course')));
    if (!course) return c.json({ message: 'There is no such course.' }, 404);
    c.set('course', course);
    return next();
  });
  server.get('/courses/:course', (c) => {
    const { id, type, discussion } = c.var.course;
    const progress_tracking = type === 'progressive' ? 'enable' : 'disable';
    return c.json({ course: { id, progress_tracking, configuration: { type, discussion } } });
  });
  server.get('/courses/:course/details', (c) =>
    c.json({ details: { description: c.var.course.description } }),
  );
  server.get('/courses/:course/topics', (c) => {
    const { course, learner } = c.var;
    const { completed } = recordsOf(learner.school);
    // Calls itself for the children, so one reply carries the whole tree. Ancestors 3 and 12 give
    // the ancestry "3/12" and a `completed` of 1 or 0; a lecture without ancestors gets null and a
    // boolean.
    const recordOf = ({ id, name, ancestors, children, nature, video }: Lecture): object => {
      const isDone = completed.has(`${learner.id} ${id}`);
      return {
        id,
        name,
        course_id: course.id,
        ancestry: ancestors.join('/') || null,
        nature,
        // Below the second level, the service sends 1 or 0 instead of a boolean.
        completed: ancestors.length > 1 ? Number(isDone) : isDone,
        progress: ancestors.length > 0,
        downloadable: video ? 1 : 0,
        // The hash of a "replaced" video changes every three minutes, as if somebody had edited it.
        video_hash: video && `${id}-${video === 'replaced' ? Math.floor(Date.now() / 180_000) : 1}`,
        children: children.map(recordOf),
      };
    };
    return c.json({ topics: course.topics.map(recordOf) });
  });

  // Runs after the course middleware, whose `c.var.course` it needs. It searches the course's own
  // lectures, so a lecture's id works only under its course.
  server.use('/courses/:course/topics/:lecture/*', async (c, next) => {
    const all = withDescendants(c.var.course.topics);
    const lecture = all.find(({ id }) => id === Number(c.req.param('lecture')));
    if (!lecture) return c.json({ message: 'There is no such lecture.' }, 404);
    c.set('lecture', lecture);
    return next();
  });
  const topics = new Hono<Env>();

  topics.get('/embed', (c) => {
    const { lecture, learner } = c.var;
    // Each request for a quiz makes a new key that remembers the learner, because the quiz page
    // cannot learn from a token who is answering.
    if (lecture.nature === 'quiz') {
      const key = randomUUID();
      quizzes.set(key, { learner, quiz: lecture });
      return c.json({ url: `quizzes/${key}` });
    }
    // A lecture without a page has only a message to show instead of an address.
    return c.json(lecture.page ? { url: `pages/${lecture.id}` } : { message: lecture.message });
  });
  topics.post('/update_progress', async (c) => {
    const { lecture, learner } = c.var;
    const { status } = await c.req.json<{ status: string }>();
    const { completed } = recordsOf(learner.school);
    const key = `${learner.id} ${lecture.id}`;
    // Any status other than "complete" removes the mark, and the reply then has a `percent` of
    // null. Repeating a request is harmless, since both set operations are.
    if (status === 'complete') completed.add(key);
    else completed.delete(key);
    return c.json({
      topic: { percent: status === 'complete' ? 100 : null, progress_status: status },
    });
  });
  topics.get('/downloadable', (c) => {
    const { video } = c.var.lecture;
    // A lecture whose video is "no address" is still listed as downloadable in `/topics`, but here
    // `content` is a text instead of a list. Apps have to cope with both types.
    const hasAddress = video && video !== 'no address';
    return c.json({
      content: hasAddress ? [{ file: `/local/learning/videos/${video}` }] : 'No video yet',
    });
  });
  topics.get('/resources', (c) => {
    const { lecture } = c.var;
    const files = [
      ['Work sheet.pdf', 'application/pdf', 1500],
      ['Map of the sky (with all names).png', 'image/png', 2_345_678],
    ] as const;
    // Compares the objects, not their ids, so `discussedLecture` has to be the very object in the
    // course's tree. Lecture 42 gets the resource ids 420 and 421.
    return c.json({
      resources: (lecture === discussedLecture ? files : []).map(
        ([filename, filetype, file_size], index) => ({
          id: lecture.id * 10 + index,
          filename,
          filetype,
          file_size,
          signed_url: `/local/assets/files/${encodeURIComponent(filename)}`,
        }),
      ),
    });
  });

  // Posts and their comments
  const postsOf = (c: Context<Env>) =>
    recordsOf(c.var.learner.school).posts.filter(({ lectureId }) => lectureId === c.var.lecture.id);
  // Authors may delete their own entries, and every role but "Learner" may delete those of others.
  const mayDelete = ({ author }: Contribution, { id, role }: Learner) =>
    author.id === id || role !== 'Learner';
  // Voting again replaces the learner's earlier vote, so nobody counts twice. Any type besides
  // "up" and "cancel" counts as a vote against.
  const vote = async (c: Context<Env>, { votes }: Contribution) => {
    const { type } = await c.req.json<{ type: 'up' | 'down' | 'cancel' }>();
    if (type === 'cancel') votes.delete(c.var.learner.id);
    else votes.set(c.var.learner.id, type === 'up' ? 1 : -1);
    return c.json({});
  };
  // `all` must be the stored list that holds `entry`, not a filtered copy: a splice on a copy
  // would leave the record in place, and an index of -1 would take off the last element. A refusal
  // goes out with status 200, so the app has to look for `errors`.
  const remove = (c: Context<Env>, all: Contribution[], entry: Contribution) => {
    if (!mayDelete(entry, c.var.learner)) return c.json(refusal('This is not yours.'));
    all.splice(all.indexOf(entry), 1);
    return c.json({});
  };

  topics.get('/posts', (c) => {
    // `postsOf` filters and so returns a new array; reversing it leaves the stored order alone.
    const newestFirst = postsOf(c).reverse();
    // After the last page, the service sends the first page again.
    const page = pageOf(newestFirst, c.req.query('page'));
    const posts = page.length ? page : pageOf(newestFirst, '1');
    return c.json({
      posts: posts.map((post) => ({
        ...contributionRecord(post, c.var.learner),
        course_id: c.var.course.id,
        topic_id: post.lectureId,
        comments_count: post.comments.length,
      })),
    });
  });
  topics.post('/posts', async (c) => {
    const { lecture, learner } = c.var;
    const body = await bodyOf(c);
    const error = errorIn(body);
    if (error) return c.json(refusal(error));
    const { posts, contribution } = recordsOf(learner.school);
    posts.push(contribution(lecture.id, learner, body));
    // The last post is the one just added, because nothing is awaited between the push and this
    // line.
    return c.json({ post: contributionRecord(posts.at(-1)!, learner) });
  });

  // Wraps a handler so that it runs only with an existing post of this lecture in the learner's
  // school. All other ids are answered with 404 before `act` is called.
  const withPost =
    (act: (c: Context<Env>, post: Contribution) => Response | Promise<Response>) =>
    (c: Context<Env>) => {
      const post = postsOf(c).find(({ id }) => id === Number(c.req.param('post')));
      return post ? act(c, post) : c.json({ message: 'This post has been deleted.' }, 404);
    };
  topics.get(
    '/posts/:post',
    withPost((c, post) =>
      c.json({
        post: contributionRecord(post, c.var.learner),
        comments: post.comments.map((comment) => contributionRecord(comment, c.var.learner)),
      }),
    ),
  );
  topics.delete(
    '/posts/:post',
    withPost((c, post) => remove(c, recordsOf(c.var.learner.school).posts, post)),
  );
  topics.post('/posts/:post/vote', withPost(vote));
  topics.post(
    '/posts/:post/comments',
    withPost(async (c, post) => {
      const body = await bodyOf(c);
      const error = errorIn(body);
      if (error) return c.json(refusal(error), 422);
      // A comment gets 0 as its lecture, since it is found through its post and never by
      // `lectureId`.
      post.comments.push(recordsOf(c.var.learner.school).contribution(0, c.var.learner, body));
      return c.json({});
    }),
  );
  // Looks up the post first and then the comment within it, so a deleted post is reported before a
  // deleted reply. The post is passed on as well, because deleting a comment needs the list it is
  // in.
  const withComment = (
    act: (
      c: Context<Env>,
      comment: Contribution,
      post: Contribution,
    ) => Response | Promise<Response>,
  ) =>
    withPost((c, post) => {
      const comment = post.comments.find(({ id }) => id === Number(c.req.param('comment')));
      return comment
        ? act(c, comment, post)
        : c.json({ message: 'This reply has been deleted.' }, 404);
    });
  topics.post('/posts/:post/comments/:comment/vote', withComment(vote));
  topics.delete(
    '/posts/:post/comments/:comment',
    withComment((c, comment, post) => remove(c, post.comments, comment)),
  );

  // Notes: only their author sees them
  const notesOf = (c: Context<Env>) =>
    recordsOf(c.var.learner.school).notes.filter(
      ({ lectureId, author }) => lectureId === c.var.lecture.id && author === c.var.learner.id,
    );
  // Leaves out the author, who is always the learner asking. JSON turns the date into an ISO text.
  const noteRecord = ({ id, lectureId, body, updated_at }: Note) => ({
    id,
    topic_id: lectureId,
    body,
    updated_at,
  });
  topics.get('/notes', (c) =>
    c.json({ notes: pageOf(notesOf(c).reverse(), c.req.query('page')).map(noteRecord) }),
  );
  topics.post('/notes', async (c) => {
    const { learner, lecture } = c.var;
    const body = await bodyOf(c);
    const error = errorIn(body);
    if (error) return c.json(refusal(error), 422);
    const { notes, nextId } = recordsOf(learner.school);
    notes.push({
      id: nextId(),
      lectureId: lecture.id,
      author: learner.id,
      body,
      updated_at: new Date(),
    });
    return c.json({});
  });
  // Searches only the learner's own notes, so a note of somebody else is answered like a deleted
  // one.
  const withNote =
    (act: (c: Context<Env>, note: Note) => Response | Promise<Response>) => (c: Context<Env>) => {
      const note = notesOf(c).find(({ id }) => id === Number(c.req.param('note')));
      return note ? act(c, note) : c.json({ message: 'This note has been deleted.' }, 404);
    };
  topics.get(
    '/notes/:note',
    withNote((c, note) => c.json({ note: noteRecord(note) })),
  );
  topics.put(
    '/notes/:note',
    withNote(async (c, note) => {
      const body = await bodyOf(c);
      const error = errorIn(body);
      if (error) return c.json(refusal(error));
      // Changes the stored note itself, since filtering copies the list but not its notes. Id and
      // position stay, so an edited note does not move to the top.
      Object.assign(note, { body, updated_at: new Date() });
      return c.json({});
    }),
  );
  topics.delete(
    '/notes/:note',
    withNote((c, note) => {
      // The splice needs the stored list; `notesOf` would only give a copy.
      const { notes } = recordsOf(c.var.learner.school);
      notes.splice(notes.indexOf(note), 1);
      return c.json({});
    }),
  );
  // Has to come last, because `route` takes over the routes that `topics` has at this moment. The
  // course and lecture middleware, registered earlier, run before them.
  server.route('/courses/:course/topics/:lecture', topics);
  return server;
}
