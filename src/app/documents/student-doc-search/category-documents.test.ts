import { documentsIn, withName } from './category-documents';

const names = (documents: { attachment_name: string }[]) =>
  documents.map(({ attachment_name }) => attachment_name);

describe('documents of a category', () => {
  const documents = documentsIn([
    { id: 7, name: 'Reports', documents: [{ id: 1, attachment_name: 'Annual report.pdf' }] },
    { id: 8, name: 'Empty', documents: null },
    { id: 9, name: 'Letters', documents: [{ id: 2, attachment_name: 'report.pdf' }] },
  ]);

  it('have the name of their category', () => {
    expect(documents.map(({ category }) => category?.name)).toEqual(['Reports', 'Letters']);
    expect(documentsIn(null)).toEqual([]);
  });

  it.each([
    ['Rep', ['Annual report.pdf', 'report.pdf']],
    [' rep', ['Annual report.pdf']],
    ['   ', ['Annual report.pdf', 'report.pdf']],
    ['none', []],
  ])('are found by "%s"', (text, found) => {
    expect(names(withName(documents, text))).toEqual(found);
  });
});
