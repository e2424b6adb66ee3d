/*
 * Builds a catalogue and loans for a school, and serves searches, counts and lists of loans from
 * them. Loans keep their times as days relative to today, and these become dates only when a reply
 * is made. The tests in KINDS decide which loans belong to a list, and the counts, the lists and
 * the status in the search all use them. The handlers only read this data.
 */
import { pageOf, type Feature, type SchoolContext } from '../feature.ts';
import { daysFromNow } from '../records/samples.ts';
import { perSchool } from '../records/schools.ts';
import { documentLink } from '../servers/documents.ts';

interface Book {
  id: number;
  book_number: string;
  title: string;
  author: string;
}

/** A book that somebody has borrowed. The same book can be in several loans. */
interface Loan {
  book: Book;
  /** Id of the student or employee. */
  reader: number;
  /** `issued` and `returned` are in days from today. */
  issued: number;
  /**
   * Missing while the book is still out; the tests in KINDS depend on this.
   */
  returned?: number;
  /**
   * An amount as text. When it is missing, the reply has no receipt.
   */
  fine?: string;
}

/** Each series has many volumes. */
const SERIES: [title: string, author: string][] = [
  ['Lighthouse Road', 'Edith Marlowe'],
  ['Salt & pepper: a kitchen history', 'Jules Fontaine'],
  ['C# for beginners', 'Wei-Lin Zhou'],
  ['1 + 1 = 10: how computers count', 'Ada Okonkwo'],
  ['حكايات من البحر', 'ليلى الصباغ'],
  ['Why does it rain?', 'Søren Ängström'],
  ['The very long and entirely true history of the Riverside railway', 'Maximilian Featherstone'],
  ['Birds of the estuary', 'Edith Marlowe'],
];
/**
 * Gives both the due date and the limit for overdue loans, so the two stay in step.
 */
const LOAN_DAYS = 14;

const libraryOf = perSchool(({ accounts }) => {
  const books = Array.from({ length: 2000 }, (_, index): Book => {
    const [title, author] = SERIES[index % SERIES.length];
    // The series take turns, and the volume goes up after each round. With 8 series, index 10 is
    // the third series in volume 2, with id 11 and number L-0011.
    const volume = Math.floor(index / SERIES.length) + 1;
    const book_number = `L-${String(index + 1).padStart(4, '0')}`;
    return { id: index + 1, book_number, title: `${title} ${volume}`, author };
  });
  // A loan is tied to the first student of the account, or to the employee if there is no student.
  // Both usernames below must exist in each school.
  const readerOf = (username: string) => {
    const account = accounts.find((account) => account.username === username)!;
    return (account.students[0] ?? account.employee).id;
  };
  const [student, teacher] = [readerOf('student'), readerOf('teacher')];
  // Of the student's three open loans, only the one from 20 days ago is overdue. The 64 returned
  // ones run over 50 books, so the first 14 of these appear twice, each time back after 10 days.
  const loans: Loan[] = [
    { book: books[0], reader: student, issued: -3 },
    { book: books[1], reader: student, issued: -8 },
    { book: books[10], reader: student, issued: -20 },
    { book: books[5], reader: teacher, issued: -1 },
    // The student has borrowed some of these books twice.
    ...Array.from({ length: 64 }, (_, index): Loan => ({
      book: books[20 + (index % 50)],
      reader: student,
      issued: -30 - 7 * index,
      returned: -20 - 7 * index,
      fine: index === 1 || index === 40 ? '2.50' : undefined,
    })),
  ];
  return { books, loans };
});

/**
 * The text of a date starts with a weekday of three letters and a space, which the slice cuts off.
 */
const dateText = (days: number) => daysFromNow(days).toDateString().slice(4);

/**
 * The keys are also the last part of the path and the name of the list in the reply. An overdue
 * loan counts as borrowed too. A book issued exactly 14 days ago is due today and not yet overdue.
 */
const KINDS = {
  borrowed_books: ({ returned }: Loan) => returned === undefined,
  returned_books: ({ returned }: Loan) => returned !== undefined,
  overdue_books: ({ returned, issued }: Loan) => returned === undefined && issued < -LOAN_DAYS,
};

/**
 * The student of the request goes first, and the account's employee is used only without one, so
 * one of the two must be there.
 */
const loansOf = (
  { var: { account, school, studentId } }: SchoolContext,
  kind: keyof typeof KINDS,
) =>
  libraryOf(school)
    .loans.filter(({ reader }) => reader === (studentId ?? account.employee!.id))
    .filter(KINDS[kind]);

/** The catalogue of the library, and the user's loans. */
export const feature: Feature = ({ members }) => {
  members.get('/api/libraries', (c) =>
    c.json({
      statistics: {
        borrowed_books: loansOf(c, 'borrowed_books').length,
        returned_books: loansOf(c, 'returned_books').length,
        overdue_books: String(loansOf(c, 'overdue_books').length),
      },
    }),
  );

  members.get('/api/libraries/search_books/', (c) => {
    const { search_by, search_text = '', page } = c.req.query();
    const { books, loans } = libraryOf(c.var.school);
    // The field to search is named by the request and turned into text, so the numeric id can be
    // searched as well. Case does not matter, and an empty search text finds all books.
    const found = books.filter((book) =>
      String(book[search_by as keyof Book])
        .toLowerCase()
        .includes(search_text.toLowerCase()),
    );
    // Compares book objects, which works because the loans refer to entries of the catalogue.
    // Loans of all readers count, not just those of the user.
    const isBorrowed = (book: Book) =>
      loans.some((loan) => loan.book === book && KINDS.borrowed_books(loan));
    return c.json({
      success: true,
      books: pageOf(found, page, 25).map((book) => ({
        ...book,
        status: isBorrowed(book) ? 'borrowed' : 'available',
      })),
    });
  });

  members.get('/api/libraries/:kind', (c) => {
    const kind = c.req.param('kind') as keyof typeof KINDS;
    // Open loans get a due date and returned ones a return date, never both. A loan issued 3 days
    // ago is due in 11 days.
    const loans = pageOf(loansOf(c, kind), c.req.query('page'));
    return c.json({
      success: true,
      [kind]: loans.map(({ book, issued, returned, fine }) => ({
        ...book,
        issue_date: dateText(issued),
        ...(returned === undefined
          ? { due_date: dateText(issued + LOAN_DAYS) }
          : { returned_date: dateText(returned) }),
        ...(fine && {
          payment_receipt: {
            fine_paid: fine,
            receipt_no: `LF-${book.id}`,
            link: documentLink(`Library fine ${book.id}`),
          },
        }),
      })),
    });
  });
};
