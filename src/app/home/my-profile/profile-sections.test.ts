import { profileSections } from './profile-sections';

it('leaves out fields without a value, but no headings', () => {
  const sections = profileSections({
    batchName: 'A',
    homeAddressLine1: '7 Mill Lane',
    homeAddressLine2: 'Flat 3',
    addressLine2: 'without a first line',
    fax: '1',
  } as object);
  expect(
    sections.map(({ title, rows }) => [title.split('.')[1], rows.map(({ value }) => value)]),
  ).toEqual([
    ['general_details', ['A']],
    ['personal_details', []],
    ['address', ['7 Mill Lane Flat 3']],
    ['contact', ['1']],
  ]);
});

it('offers a file only if it has a name', () => {
  const file = { photo_url: '/x', photo_file_name: 'x.pdf' };
  const additionalDetails = [
    { name: 'Certificate', info: 'of 2025', ...file },
    { name: 'Bus', info: 'Line 4', photo_url: '/x', photo_file_name: '' },
  ];
  const [, , { rows }] = profileSections({ additionalDetails });
  expect(rows.map((row) => row.file?.photo_file_name ?? row.value)).toEqual(['x.pdf', 'Line 4']);
});
