import { DocumentCategory, StudentDocument } from '../student-doc.service';

/** The documents of all categories in one list; each names the one that it is in. */
export const documentsIn = (categories?: DocumentCategory[] | null): StudentDocument[] =>
  (categories ?? []).flatMap(({ id, name, documents }) =>
    (documents ?? []).map((document) => ({ ...document, category: { id, name } })),
  );

/** Those whose name contains the text, blanks at its ends too; a text of blanks alone is none. */
export function withName(documents: StudentDocument[], text: string): StudentDocument[] {
  if (!text.trim()) return documents;
  return documents.filter(({ attachment_name }) =>
    String(attachment_name ?? '')
      .toLowerCase()
      .includes(text.toLowerCase()),
  );
}
