/*
 * Serves generated pictures, maps and PDFs, and exports the PDF writer for other servers. Routes
 * are tried in the order they are added, so the fixed first segments win over `/:school`.
 */
import { Hono, type Context } from 'hono';
import { portrait, type Look } from '../pictures/portrait.ts';
import { cover, logo, photo } from '../pictures/scene.ts';
import { streetMap } from '../pictures/street-map.ts';

/** Pictures and files that need no sign-in. The server creates them for each request. */
export const assets = new Hono()
  .get('/people/:look/:gender/:name', (c) => {
    // parseInt stops at the first character that is no digit, so a name such as "12.svg" gives 12.
    // The casts check nothing.
    const { look, gender, name } = c.req.param();
    return svg(c, portrait(look as Look, gender as 'f' | 'm', parseInt(name)));
  })
  .get('/photos/:name', (c) => svg(c, photo(parseInt(c.req.param('name')))))
  .get('/buses/:line', (c) => c.html(streetMap(parseInt(c.req.param('line')))))
  .get('/files/:name', (c) => c.body(pdf(c.req.param('name')), 200, PDF))
  .get('/:school/logo.svg', (c) => svg(c, logo(colourNumberOf(c.req.param('school')))))
  .get('/:school/cover.svg', (c) => svg(c, cover(colourNumberOf(c.req.param('school')))));

const PDF = { 'Content-Type': 'application/pdf' };
const svg = (c: Context, picture: string) =>
  c.body(picture, 200, { 'Content-Type': 'image/svg+xml' });

/**
 * indexOf gives -1 for an unknown school, which becomes 0, the number of riverside.
 */
const colourNumberOf = (school: string) =>
  Math.max(0, ['riverside', 'hilltop', 'alnoor'].indexOf(school));

/** Creates a PDF with its name on each page, as a link. `extraBytes` makes each page as large as a scan. */
export function pdf(name: string, pages = 1, extraBytes = 0): string {
  // Parentheses and backslashes would end or escape the PDF string. With ASCII alone, string
  // lengths equal byte counts, on which /Length and the offsets rely.
  const text = name.replace(/[^\x20-\x7e]|[()\\]/g, ' ');
  const drawing = `BT /F1 18 Tf 60 760 Td (${text}) Tj ET\n%${'-'.repeat(extraBytes)}`;
  const link =
    '<</Type/Annot/Subtype/Link/Rect[50 740 545 790]/Border[0 0 0]/A<</S/URI/URI(https://printer.example/)>>>>';
  // Objects 1 to 3 are catalog, page list and font. With two pages, the pages are 4 and 5 and
  // their contents 6 and 7, hence `number + pages`.
  const numbers = Array.from({ length: pages }, (_, index) => 4 + index);
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Kids[${numbers.map((number) => `${number} 0 R`).join(' ')}]/Count ${pages}>>`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
    ...numbers.map(
      (number) =>
        `<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Annots[${link}]/Contents ${number + pages} 0 R/Resources<</Font<</F1 3 0 R>>>>>>`,
    ),
    ...numbers.map(() => `<</Length ${drawing.length}>>stream\n${drawing}\nendstream`),
  ];
  let file = '%PDF-1.4\n';
  const entries = objects.map((object, index) => {
    // Taken before the object is appended; the first is 9, the length of the header line.
    const offset = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const tableOffset = file.length;
  // One more than the objects, as the table also counts the free entry 0.
  const size = objects.length + 1;
  return `${file}xref\n0 ${size}\n0000000000 65535 f \n${entries.join('')}trailer\n<</Size ${size}/Root 1 0 R>>\nstartxref\n${tableOffset}\n%%EOF`;
}
