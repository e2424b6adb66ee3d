import { Hono, type Context } from 'hono';
import { portrait, type Look } from './pictures/portrait.ts';

/** Pictures and files that anybody may load by their address, drawn when they are asked for. */
export const assets = new Hono()
  .get('/people/:look/:gender/:name', (c) => {
    const { look, gender, name } = c.req.param();
    return svg(c, portrait(look as Look, gender as 'f' | 'm', parseInt(name)));
  })
  .get('/photos/:name', (c) => svg(c, photo(parseInt(c.req.param('name')))))
  .get('/files/:name', (c) => c.body(pdf(c.req.param('name')), 200, PDF))
  .get('/:school/logo.svg', (c) => svg(c, logo(c.req.param('school'))))
  .get('/:school/cover.svg', (c) => svg(c, scene(hueOf(c.req.param('school')), 800, 400)));

const PDF = { 'Content-Type': 'application/pdf' };
const svg = (c: Context, picture: string) =>
  c.body(picture, 200, { 'Content-Type': 'image/svg+xml' });

const hueOf = (text: string) =>
  [...text].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) * 52;

function logo(school: string): string {
  const colour = `hsl(${hueOf(school) % 360} 45% 32%)`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
    <path d="M8 10h80v42c0 20-18 32-40 40C26 84 8 72 8 52z" fill="${colour}"/>
    <path d="M20 44 48 30l28 14-28 14z" fill="#fff"/><path d="M32 54v10c9 8 23 8 32 0V54l-16 8z" fill="#fff"/>
  </svg>`;
}

/** A different one for each number: weather, hills, and who is out there. */
const photo = (number: number) => scene(number * 47, 800, 600, number);

function scene(hue: number, width: number, height: number, number = 0): string {
  const colour = (turn: number, light: number) => `hsl(${(hue + turn) % 360} 45% ${light}%)`;
  const hill = (top: number, bend: number) =>
    `M0 ${height * top}Q${width * 0.3} ${height * (top - bend)} ${width * 0.6} ${height * top}T${width} ${height * top}V${height}H0z`;
  const people = Array.from({ length: number % 6 }, (_, index) => {
    const x = width * (0.15 + index * 0.14);
    const y = height * (0.72 + ((number + index) % 3) * 0.05);
    return `<g fill="${colour(index * 50, 35)}"><circle cx="${x}" cy="${y - 44}" r="16"/><path d="M${x - 24} ${y + 40}c0-70 48-70 48 0z"/></g>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">
    <path d="M0 0h${width}v${height}H0z" fill="${colour(0, 82)}"/>
    <circle cx="${width * (0.2 + (number % 7) * 0.1)}" cy="${height * 0.25}" r="${height * 0.1}" fill="#f4b740"/>
    <path d="${hill(0.6, 0.25)}" fill="${colour(20, 60)}"/><path d="${hill(0.75, 0.12)}" fill="${colour(40, 48)}"/>
    ${people.join('')}
  </svg>`;
}

/** One page that shows the file's name. */
export function pdf(name: string): string {
  const text = name.replace(/[^\x20-\x7e]|[()\\]/g, ' ');
  const drawing = `BT /F1 18 Tf 60 760 Td (${text}) Tj ET`;
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${drawing.length}>>stream\n${drawing}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ];
  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    const place = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const table = file.length;
  return `${file}xref\n0 6\n0000000000 65535 f \n${places.join('')}trailer\n<</Size 6/Root 1 0 R>>\nstartxref\n${table}\n%%EOF`;
}
