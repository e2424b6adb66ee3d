/*
 * Builds a face as SVG text from a look, a gender and a number, without chance or stored state.
 * The optional parts are prepared first, as an empty string where a face lacks them, and then
 * joined from back to front, so that each part covers the earlier ones.
 */
import { CLOTHES, HAIRS, pick, SKINS, WALLS } from './colours.ts';

export type Look = 'adult' | 'child' | 'scarf';

/** Draws a portrait. The same number always gives the same face. */
export function portrait(look: Look, gender: 'f' | 'm', number: number): string {
  const skin = pick(SKINS, number, 3);
  // Adults with 4 or 9 as the last digit are grey, and so are their beards.
  const hair = look === 'adult' && number % 5 === 4 ? '#b9b6b2' : pick(HAIRS, number, 2);
  const cloth = pick(CLOTHES, number, 5);
  // Step 2 instead of 5 sets the scarf apart from the clothes, except for multiples of 7, where
  // both get the same colour.
  const scarf = pick(CLOTHES, number, 2);
  // Children's faces are rounder and lower.
  const [rx, ry, y] = look === 'child' ? [17, 18, 48] : [16, 20, 45];
  const left = 48 - rx;
  const right = 48 + rx;

  const behind =
    look === 'scarf'
      ? `<path d="M24 92V46c0-34 48-34 48 0v46z" fill="${scarf}"/>`
      : gender === 'f' && number % 3
        ? `<path d="M${left - 5} 76V46C${left - 5} ${y - ry - 14} ${right + 5} ${y - ry - 14} ${right + 5} 46v30z" fill="${hair}"/>`
        : `<ellipse cx="48" cy="${y - 3}" rx="${rx + 2}" ry="${ry}" fill="${hair}"/>`;
  // The width of 32 is that of an adult face, twice the `rx` of 16, so the two have to change
  // together.
  const beard =
    look === 'adult' && gender === 'm' && number % 2
      ? `<path d="M${left} ${y + 2}c0 26 32 26 32 0-3 7-8 8-16 8s-13-1-16-8z" fill="${hair}"/>`
      : '';
  // The last curve of the front hair, back to the left temple where its outline began.
  const fringe = number % 2 ? `Q44 ${y - 7} ${left} ${y - 3}` : `Q52 ${y - 20} ${left} ${y - 3}`;
  const front =
    look === 'scarf'
      ? `<path d="M30 48c4 11 10 15 18 15s14-4 18-15l6 32c-12 12-36 12-48 0z" fill="${scarf}"/>`
      : `<path d="M${left} ${y - 3}C${left} ${y - ry - 9} ${right} ${y - ry - 9} ${right} ${y - 3}Q60 ${y - 8} 58 ${y - 14}${fringe}z" fill="${hair}"/>`;
  const glasses =
    number % 6 === 1
      ? `<g fill="none" stroke="#3b3b44" stroke-width="1.5"><circle cx="41.5" cy="${y + 2}" r="5"/><circle cx="54.5" cy="${y + 2}" r="5"/><path d="M46.5 ${y + 1}h3"/></g>`
      : '';

  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
    <path d="M0 0h96v96H0z" fill="${pick(WALLS, number)}"/>${behind}
    <path d="M10 96c2-20 18-26 38-26s36 6 38 26z" fill="${cloth}"/>
    <path d="M41 56h14v14c0 8-14 8-14 0z" fill="${skin}"/>
    <path d="M41 62c4 6 10 6 14 0v5c-4 3-10 3-14 0z" opacity=".12"/>
    <ellipse cx="48" cy="${y}" rx="${rx}" ry="${ry}" fill="${skin}"/>${beard}${front}
    <g fill="#2a2220"><circle cx="41.5" cy="${y + 2}" r="1.9"/><circle cx="54.5" cy="${y + 2}" r="1.9"/></g>
    <path d="M43 ${y + 10}q5 4.5 10 0" fill="none" stroke="${beard ? '#fff' : '#8c3b32'}" stroke-width="1.8" stroke-linecap="round"/>${glasses}
  </svg>`;
}
