/*
 * Serves the documents of a student and lets the guardian add, rename, move and delete them. Each
 * school has its own categories and documents in memory, and the contents lie in the school's
 * bucket under the key that a document holds. Lists give the address of the stored file, while
 * opening or downloading a document creates a second address that lasts a minute. The requests
 * first narrow the documents to the current student, and changes also need the `admin` role.
 */
import { randomUUID } from 'node:crypto';
import { listFor, only, pageOf, type Feature, type SchoolContext } from '../feature.ts';
import { photo } from '../pictures/scene.ts';
import { daysFromNow } from '../records/samples.ts';
import { perSchool, type School } from '../records/schools.ts';
import { pdf } from '../servers/assets.ts';
import { bucketOf, fileUrl } from '../servers/bucket.ts';

interface Category {
  id: number;
  name: string;
}

interface StudentDocument {
  id: number;
  student: number;
  category: number;
  attachment_name: string;
  content_type?: string;
  created_at: string;
  /** The key of the file in the bucket. The file can be missing. */
  key: string;
  file_size?: number;
}

const WORD = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';
const SHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** `type` is the type in the list of documents. If the file is null, the bucket doesn't have it. */
type Sample = [category: number, name: string, type: string | undefined, file: BlobPart | null];

/**
 * Puts a PDF into the first category and gives it its own file name as content, so that the many
 * reports can be told apart when opened.
 */
const report = (name: string): Sample => [0, name, 'application/pdf', pdf(name)];

/**
 * The first value is a position in the school's list of category names, not a category id.
 * Position 2 becomes id 33.
 */
const SAMPLES: Sample[] = [
  [0, 'Yearbook.pdf', 'application/pdf', pdf('Yearbook', 40, 100_000)],
  report('Annual report.pdf'),
  report('Report & 50% scholarship #1.pdf'),
  report('تقرير الفصل الأول.pdf'),
  ...Array.from({ length: 56 }, (_, index) => report(`Weekly report ${index + 1}.pdf`)),
  [1, 'Birth certificate.png', 'image/png', photo(3)],
  [1, 'Vaccination card.jpg', 'image/jpeg', photo(5)],
  [1, 'Passport.pdf', 'application/pdf', pdf('Passport')],
  [2, 'Swimming badge.gif', 'image/gif', photo(8)],
  [2, 'Chess club.jpg', 'image/jpeg', photo(9)],
  [3, 'Letter to the parents.docx', WORD, 'Dear parents'],
  [3, 'Old letter.doc', 'application/msword', 'Dear parents'],
  [3, 'Letter from the printer.pdf', 'application/x-pdf', pdf('Letter from the printer')],
  [3, 'Damaged letter.pdf', 'application/pdf', '%PDF-1.4 and then nothing'],
  [3, 'Lost letter.jpg', 'image/jpeg', null],
  [4, 'Marks.xlsx', SHEET, 'Maths 12'],
  [4, 'Old marks.xls', 'application/vnd.ms-excel', 'Maths 11'],
  [4, 'Marks.csv', 'text/csv', 'Maths,12'],
  [4, 'Notes.txt', 'text/plain', 'Be on time.'],
  [5, 'Talk about whales.ppt', 'application/vnd.ms-powerpoint', 'Whales'],
  [5, 'Untitled', undefined, 'Nobody knows'],
  [5, 'Empty.txt', 'text/plain', ''],
  [
    6,
    'Confirmation_of_the_participation_in_the_regional_mathematics_competition_for_secondary_schools_final_version_2.pdf',
    'application/pdf',
    pdf('Confirmation'),
  ],
];

const NAMES = [
  'Reports',
  'Certificates & proofs of identity',
  'Clubs',
  'Letters',
  'Marks',
  'Projects',
  'Competitions',
  ...Array.from({ length: 16 }, (_, index) => `Term ${index + 1}`),
];

/** Only the student of the account `student` has documents. The categories belong to the school. */
const recordsOf = perSchool((school) => {
  // Each school needs an account with this username and at least one student, or building its
  // records throws.
  const student = school.accounts.find(({ username }) => username === 'student')!.students[0].id;
  const names =
    school.client_id === 'riverside'
      ? NAMES
      : school.client_id === 'alnoor'
        ? ['التقارير', 'الشهادات والوثائق الثبوتية', 'النوادي']
        : NAMES.slice(0, 3);
  // Ids follow the position of the name: the first category is 31, the second 32.
  const categories = names.map((name, index): Category => ({ id: 31 + index, name }));
  // A school with three categories gets only samples with positions 0 to 2, so the lookup in
  // `categories` always finds one. The third sample that is kept gets id 503 and a date six days
  // ago, which puts the newest documents first.
  const documents = SAMPLES.filter(([category]) => category < names.length).map(
    ([category, attachment_name, content_type, content], index): StudentDocument => ({
      id: 501 + index,
      student,
      category: categories[category].id,
      attachment_name,
      content_type,
      created_at: daysFromNow(-3 * index).toISOString(),
      ...store(school, attachment_name, content, content_type),
    }),
  );
  // Counting all samples, even those that this school leaves out, keeps the next id above each id
  // in use.
  return { student, categories, documents, nextId: 501 + SAMPLES.length };
});

/**
 * Puts the content into the bucket and returns the fields that the caller spreads into its
 * document. For null it returns only a key that leads to no file, and `file_size` stays undefined.
 * An empty text is different: it is stored as a file of size 0.
 */
function store(school: School, name: string, content: BlobPart | null, type = '') {
  // The random part keeps documents with the same name from replacing each other.
  const key = `documents/${randomUUID()}/${name}`;
  if (content === null) return { key };
  // All pictures are SVGs, whatever their name is. Browsers use the type that the bucket sends.
  const isDrawing = typeof content === 'string' && content.startsWith('<svg');
  const file = new File([content], name, { type: isDrawing ? 'image/svg+xml' : type });
  bucketOf(school).files.set(key, { file, parts: [] });
  return { key, file_size: file.size };
}

/** An address that expires after a minute. */
function signedUrl(school: School, { key, attachment_name }: StudentDocument): string {
  const { files } = bucketOf(school);
  // A lost file still gets an address, but nothing is stored under it, so the app meets the
  // failure when it opens the address.
  const stored = files.get(key);
  const signed = `signed/${randomUUID()}/${attachment_name}`;
  // The second key points to the same stored entry, so removing it later leaves the document's own
  // key in place.
  if (stored) files.set(signed, stored);
  // Without `unref`, a waiting timer would keep the process running for up to a minute after
  // everything else has ended.
  setTimeout(() => files.delete(signed), 60_000).unref();
  return fileUrl(school, signed);
}

/**
 * Leaves out the ids of student and category and turns the key into an address. Callers that need
 * the category add it themselves.
 */
const recordFor = (school: School, document: StudentDocument) => {
  const { id, attachment_name, content_type, created_at, file_size, key } = document;
  const attachment_url = fileUrl(school, key);
  return { id, attachment_name, content_type, created_at, file_size, attachment_url };
};

/** Only the guardian of the student with documents can change them. */
const roleOf = ({ var: { account, school, studentId } }: SchoolContext) =>
  account.role === 'guardian' && studentId === recordsOf(school).student ? 'admin' : 'viewer';

/**
 * The filter returns a new array with the same document objects. Changing a found document
 * therefore changes the record, but adding or removing one has to happen on
 * `recordsOf(school).documents`.
 */
const documentsOf = ({ var: { school, studentId } }: SchoolContext) =>
  recordsOf(school).documents.filter(({ student }) => student === studentId);

/** The documents of a student: certificates, reports, letters. */
export const feature: Feature = ({ members }) => {
  const families = only(({ role }) => role !== 'employee');
  const refuse = (c: SchoolContext) => c.json({ error: 'not allowed' }, 403);
  const isOwnStudent = (c: SchoolContext) => Number(c.req.param('student')) === c.var.studentId;
  // Searches only the current student's documents, so the id of another student's document gives
  // undefined, just like an unknown id.
  const find = (c: SchoolContext) =>
    documentsOf(c).find(({ id }) => id === Number(c.req.param('id')));
  /** Some schools send an empty reply to a change. */
  const confirmChange = (c: SchoolContext) =>
    c.var.school.client_id === 'riverside' ? c.json({ status: true }) : c.body(null, 204);

  members.get('/api/students/:student/documents', families, (c) => {
    if (!isOwnStudent(c)) return refuse(c);
    const { school, studentId } = c.var;
    const { categories, student } = recordsOf(school);
    const { category_id, page, per_page } = c.req.query();
    const documents = documentsOf(c);
    // Each category carries all of its documents, and an empty category stays in the list with
    // none.
    const withDocuments = (category: Category) => ({
      ...category,
      documents: listFor(
        school,
        documents
          .filter((document) => document.category === category.id)
          .map((document) => recordFor(school, document)),
      ),
    });
    // Students without documents get no categories either, so their total is 0.
    const ownCategories = student === studentId ? categories : [];
    // A request for one category skips the paging and the role. An unknown id gives an empty list,
    // not an error.
    if (category_id) {
      const chosen = ownCategories.filter(({ id }) => id === Number(category_id));
      return c.json({ status: true, categories: listFor(school, chosen.map(withDocuments)) });
    }
    // Pages are counted in categories, not in documents: with 23 categories and 10 per page, the
    // third page has 3. `total_count` is taken before the paging.
    return c.json({
      status: 1,
      role: roleOf(c),
      meta: { total_count: ownCategories.length },
      categories: listFor(school, pageOf(ownCategories, page, Number(per_page)).map(withDocuments)),
    });
  });

  members.get('/api/students/:student/documents/search', families, (c) => {
    if (!isOwnStudent(c)) return refuse(c);
    const { name = '', page, per_page } = c.req.query();
    const { school } = c.var;
    const { categories } = recordsOf(school);
    // Finds the text anywhere in the name, ignoring case. Without a name, each document matches,
    // because every text includes the empty one.
    const found = documentsOf(c).filter(({ attachment_name }) =>
      attachment_name.toLowerCase().includes(name.toLowerCase()),
    );
    const documents = pageOf(found, page, Number(per_page)).map((document) => ({
      ...recordFor(school, document),
      category: categories.find(({ id }) => id === document.category),
    }));
    // The total counts all matches, not just those on this page, so the app can tell whether more
    // follow.
    return c.json({
      status: true,
      meta: { total_count: found.length },
      documents: listFor(school, documents),
    });
  });

  members.post('/api/students/:student/documents', families, async (c) => {
    if (!isOwnStudent(c) || roleOf(c) !== 'admin') return refuse(c);
    const form = await c.req.formData();
    const field = (name: string) => form.get(`student_attachment[${name}]`);
    const file = field('attachment');
    const records = recordsOf(c.var.school);
    // Form fields arrive as texts, so the numeric id is converted for the comparison. A missing
    // field is null and matches no category.
    const category = records.categories.find(({ id }) => String(id) === field('category'));
    // A form can hold plain text in the file's field, and then there is nothing to store.
    if (!(file instanceof File) || !category) return c.json({ error: 'no file' }, 422);
    const attachment_name = field('attachment_name') as string;
    // New documents go to the front because the list runs from newest to oldest.
    records.documents.unshift({
      id: records.nextId++,
      student: c.var.studentId!,
      category: category.id,
      attachment_name,
      content_type: file.type,
      created_at: new Date().toISOString(),
      ...store(c.var.school, attachment_name, file, file.type),
    });
    return confirmChange(c);
  });

  // This route has to stay before `/api/documents/:id`, whose pattern also matches `category_list`
  // and would answer with 404.
  members.get('/api/documents/category_list', families, (c) =>
    c.json({
      status: true,
      // In this list the ids are texts, in the others they are numbers.
      categories: recordsOf(c.var.school).categories.map(({ id, name }) => ({
        id: String(id),
        name,
      })),
    }),
  );

  // The name and type come from the document's record, while the address is new with each request.
  members.get('/api/documents/:id', families, (c) => {
    const document = find(c);
    if (!document) return c.json({ error: 'no such document' }, 404);
    const { attachment_name: name, content_type } = document;
    const url = signedUrl(c.var.school, document);
    return c.json({ status: true, document: { name, content_type, url } });
  });

  members.get('/api/documents/:id/download', families, (c) => {
    const document = find(c);
    if (!document) return c.json({ error: 'no such document' }, 404);
    const download_url = signedUrl(c.var.school, document);
    return c.json({ status: 1, download_url, filename: document.attachment_name });
  });

  members.put('/api/documents/:id', families, async (c) => {
    const document = find(c);
    if (!document || roleOf(c) !== 'admin') return refuse(c);
    const { student_attachment: change } = await c.req.json<{
      student_attachment: { attachment_name: string; category: string };
    }>();
    // Only the record changes. The key keeps the name from the upload, so addresses in lists still
    // end in the old name, while new one-minute addresses use the new one.
    document.attachment_name = change.attachment_name;
    // The category arrives as a text. Lists compare it with `===` to numeric ids, so without the
    // conversion the document would vanish from its category.
    document.category = Number(change.category);
    return c.json({ status: 1 });
  });

  members.delete('/api/documents/:id', families, (c) => {
    const document = find(c);
    if (!document || roleOf(c) !== 'admin') return refuse(c);
    const { documents } = recordsOf(c.var.school);
    // `find` took the document from this same array, so `indexOf` finds it. With -1, `splice`
    // would remove the last document.
    documents.splice(documents.indexOf(document), 1);
    return confirmChange(c);
  });
};
