import { DocumentCategory, StudentDocument } from '../student-doc.service';

/** The documents of all categories in one list. Each document gets its `category`. */
export const documentsIn = (categories?: DocumentCategory[] | null): StudentDocument[] =>
  (categories ?? []).flatMap(({ id, name, documents }) =>
    (documents ?? []).map((document) => ({ ...document, category: { id, name } })),
  );

/** Finds documents by name. Spaces in the text count, but a text of only spaces finds all documents. */
export function withName(documents: StudentDocument[], text: string): StudentDocument[] {
  if (!text.trim()) return documents;
  return documents.filter(({ attachment_name }) =>
    String(attachment_name ?? '')
      .toLowerCase()
      .includes(text.toLowerCase()),
  );
}
