/*
 * Draws photos, covers and logos as SVG text, with everything in them derived from one number, so
 * the same number gives the same picture. `photo` uses the number to choose a scene, and the scene
 * passes it on to helpers that derive colours, places and children from it. The helpers return
 * pieces of markup in the coordinates of an 800 by 600 canvas. Nothing is layered except by order:
 * a piece hides whatever was joined before it.
 */
import { CLOTHES, HAIRS, pick, SKINS, WALLS } from './colours.ts';

/** Draws a child, about 150 high. `x` and `y` are the position of their feet. */
function child(
  x: number,
  y: number,
  number: number,
  arms = 'M-26 62Q-40 86-34 104M26 62Q40 86 34 104',
) {
  // The steps 3, 2 and 5 are the same as in `portrait`, so a number gives a child the same skin,
  // hair and clothes in both kinds of picture.
  const [skin, hair, cloth] = [
    pick(SKINS, number, 3),
    pick(HAIRS, number, 2),
    pick(CLOTHES, number, 5),
  ];
  // Odd numbers have plaits. They are drawn before the body and the head, which cover their inner
  // edges.
  const plaits =
    number % 2 ? `<path d="M-20 24v34M20 24v34" stroke="${hair}" stroke-width="9"/>` : '';
  // The figure is drawn around x = 0, from the head down. The legs end at 144 and their round ends
  // add half of the stroke of 13, which makes about 150; moving the group to `y - 150` therefore
  // puts the feet at `y`. The round ends also make the eyes: a line of no length, `h0`, shows as a
  // dot.
  return `<g transform="translate(${x} ${y - 150})" stroke-linecap="round" fill="none">
    <path d="M-11 104v40M11 104v40" stroke="#3b4656" stroke-width="13"/>
    <path d="${arms}" stroke="${skin}" stroke-width="9"/>${plaits}
    <path d="M-24 112V72c0-30 48-30 48 0v40z" fill="${cloth}"/>
    <circle cy="26" r="22" fill="${skin}"/>
    <path d="M-23 24C-26-8 26-8 23 24 12 20 6 14 2 8-4 16-12 22-23 24z" fill="${hair}"/>
    <path d="M-7 28h0M7 28h0" stroke="#2a2220" stroke-width="5"/>
    <path d="M-6 36q6 5 12 0" stroke="#8c3b32" stroke-width="2.500"/>
  </g>`;
}

/**
 * Takes the place of the default `arms` of `child`. The hands end at 14, beside the head, instead
 * of at 104.
 */
const ARMS_UP = 'M-24 66Q-44 44-40 14M24 66Q44 44 40 14';

/** Draws a row of children. They look different for each number. */
const children = (number: number, count: number, y: number, arms?: string) =>
  Array.from({ length: count }, (_, index) =>
    child(
      800 * ((index + 1) / (count + 1)),
      y + ((number + index) % 3) * 12,
      number + index * 3,
      arms,
    ),
  ).join('');

/**
 * Fills the whole canvas, so it has to come first in a scene, and the ground is painted over its
 * lower part. The remainders by 3, 5 and 4 vary the colour, the sun and the cloud separately:
 * number 7 has the second colour, the sun at 140 + 2 * 130 = 400 and the cloud from 520 - 3 * 90 =
 * 250.
 */
const sky = (
  number: number,
) => `<path d="M0 0h800v600H0z" fill="${['#cfe8f3', '#f7e3c8', '#d8e6f5'][number % 3]}"/>
  <circle cx="${140 + (number % 5) * 130}" cy="110" r="44" fill="#f8cf6a"/>
  <path d="M${520 - (number % 4) * 90} 150c0-34 52-40 62-12 30-14 56 4 48 24H${528 - (number % 4) * 90}c-10 0-14-6-8-12z" fill="#fff" opacity=".85"/>`;

/**
 * `x` and `y` are the foot of the trunk. The crown reaches 152 above it, so a tree at 450 ends at
 * 298.
 */
const tree = (x: number, y: number) =>
  `<path d="M${x - 7} ${y}v-70h14v70z" fill="#7a5a3c"/><circle cx="${x}" cy="${y - 100}" r="52" fill="#5a9a5f"/><circle cx="${x + 24}" cy="${y - 74}" r="34" fill="#4c8a53"/>`;

/**
 * Has a fixed place, from the tip of the roof at 130 to the ground at 450. `cover` shows only the
 * heights from 60 to 460, so a building that is moved or made taller may be cut off there.
 */
function building(colour: string): string {
  // Two rows of seven windows, 62 apart.
  const windows = Array.from({ length: 14 }, (_, index) => {
    const x = 190 + (index % 7) * 62;
    // Window 10 would be the fourth in the lower row, at 190 + 3 * 62 = 376, which is where the
    // door is.
    return index === 10 ? '' : `<path d="M${x} ${index < 7 ? 262 : 344}h36v46h-36z"/>`;
  });
  return `<path d="M160 230h480v220H160z" fill="${colour}"/><path d="M140 234 400 130l260 104z" fill="#7d4434"/>
    <circle cx="400" cy="194" r="20" fill="#fff"/><path d="M400 182v12h9" fill="none" stroke="#444" stroke-width="3"/>
    <g fill="#e9f4f7">${windows.join('')}</g><path d="M370 360h60v90h-60z" fill="#5a3a2a"/>`;
}

/**
 * Each scene is painted from back to front, and the tables in class and at the science fair come
 * after the children to hide their feet or legs. The order of the list matters, because `photo`
 * takes the remainder by its length. For example, number 8 gives 8 % 6 = 2, the class, with three
 * children at x = 200, 400 and 600. Their feet are at 524, 500 and 512, and they are drawn with
 * the numbers 8, 11 and 14.
 */
const SCENES: ((number: number) => string)[] = [
  // In front of the school
  (number) =>
    `${sky(number)}<path d="M0 430h800v170H0z" fill="#8fbf7f"/>${building(pick(WALLS, number))}${tree(80, 450)}${tree(730, 460)}
    <path d="M370 450h60l60 150H310z" fill="#e6d6b8"/>${children(number, 2 + (number % 3), 560)}`,
  // Sports day
  (number) =>
    `${sky(number)}<path d="M0 300h800v300H0z" fill="#c9694a"/><path d="M0 380h800M0 460h800M0 540h800" stroke="#fff" stroke-width="5"/>
    <path d="M0 270h800v34H0z" fill="#6faa68"/><path d="M0 180q200 40 400 0t400 0" fill="none" stroke="#fff" stroke-width="3"/>
    ${Array.from({ length: 13 }, (_, index) => `<path d="M${index * 62 + 14} ${190 + (index % 3) * 6}h34l-17 34z" fill="${pick(CLOTHES, index)}"/>`).join('')}
    ${children(number, 3 + (number % 2), 500, ARMS_UP)}`,
  // In class
  (number) =>
    `<path d="M0 0h800v600H0z" fill="${pick(WALLS, number)}"/><path d="M0 470h800v130H0z" fill="#c9a57b"/>
    <path d="M130 60h540v250H130z" fill="#2f5d50" stroke="#a87c4f" stroke-width="14"/>
    <path d="M190 130h150M190 170h220M190 210h120" stroke="#fff" stroke-width="7" opacity=".8"/>
    <path d="M470 230l70-110 70 110z" fill="none" stroke="#f8cf6a" stroke-width="7"/>
    ${children(number, 3 + (number % 2), 500)}
    <path d="M40 480h720v22H40z" fill="#a87c4f"/><path d="M120 470h70v10h-70zM330 462h60v18h-60zM580 470h80v10h-80z" fill="${pick(CLOTHES, number)}"/>`,
  // A trip to the lighthouse
  (number) =>
    `${sky(number)}<path d="M0 320h800v140H0z" fill="#4f94ad"/><path d="M0 350q40-14 80 0t80 0 80 0 80 0 80 0 80 0 80 0 80 0 80 0 80 0" fill="none" stroke="#fff" stroke-width="4" opacity=".6"/>
    <path d="M480 360q120-80 320-50v80z" fill="#7d8b6a"/><path d="M610 320l16-200h48l16 200z" fill="#fff"/><path d="M617 236h66l4 42h-74zM623 160h54l3 36h-60z" fill="#c2453c"/>
    <path d="M620 86h60v34h-60z" fill="#f8cf6a"/><path d="M610 88l40-34 40 34z" fill="#444"/>
    <path d="M0 420q300-40 800 10v170H0z" fill="#ecd9ac"/>${children(number, 2 + (number % 4), 550)}`,
  // A concert
  (number) =>
    `<path d="M0 0h800v600H0z" fill="#3d2c48"/><path d="M300 0 120 480h560L500 0z" fill="#f8e6b0" opacity=".28"/>
    <path d="M0 470h800v130H0z" fill="#8a5f3e"/>
    <path d="M0 0h150q-10 240-70 470H0zM800 0H650q10 240 70 470h80z" fill="#a33f4f"/><path d="M0 0h800v50q-50 50-100 0-50 50-100 0-50 50-100 0-50 50-100 0-50 50-100 0-50 50-100 0-50 50-100 0-50 50-100 0z" fill="#8c3242"/>
    ${children(number, 3 + (number % 2), 500)}
    <path d="M250 200v-60l50-10v56M520 240v-60l50-10v56" fill="none" stroke="#f8cf6a" stroke-width="7"/><path d="M240 204h0M290 190h0M510 244h0M560 230h0" stroke="#f8cf6a" stroke-width="24" stroke-linecap="round"/>`,
  // The science fair
  (number) =>
    `<path d="M0 0h800v600H0z" fill="${pick(WALLS, number + 2)}"/><path d="M90 70h170v130H90zM320 50h170v130H320zM550 80h170v130H550z" fill="#fff" stroke="${pick(CLOTHES, number)}" stroke-width="8"/>
    <path d="M120 170l30-50 24 30 30-50 26 70zM405 75v80M365 115h80M580 180v-40M610 180v-70M640 180v-30M670 180v-60" fill="none" stroke="${pick(CLOTHES, number, 2)}" stroke-width="9"/>
    ${children(number, 2 + (number % 3), 480)}
    <path d="M30 440h740v160H30z" fill="#d9b48a"/><path d="M30 440h740v18H30z" fill="#b98a5e"/>
    <path d="M180 360h40v30l34 60H146l34-60zM390 380h30v70h-30zM560 350h50v26l28 74H532l28-74z" fill="#fff" stroke="#8fa3ad" stroke-width="5"/>
    <path d="M164 416h72l18 34H146zM390 410h30v40h-30zM549 410h72l15 40H534z" fill="${pick(CLOTHES, number, 3)}" opacity=".75"/>`,
];

/** Draws a photo of school life, a different one for each number. */
export const photo = (number: number): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 600">${SCENES[number % SCENES.length](number)}</svg>`;

/** The picture at the top of a school's pages. */
export const cover = (number: number): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 60 800 400">${sky(number)}<path d="M0 430h800v170H0z" fill="#8fbf7f"/>
    ${building(pick(WALLS, number))}${tree(70, 452)}${tree(180, 462)}${tree(640, 456)}${tree(740, 464)}
  </svg>`;

/** A shield in the school's colour. */
export const logo = (number: number): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
    <path d="M8 10h80v42c0 20-18 32-40 40C26 84 8 72 8 52z" fill="${pick(CLOTHES, number)}"/>
    <path d="M20 44 48 30l28 14-28 14z" fill="#fff"/><path d="M32 54v10c9 8 23 8 32 0V54l-16 8z" fill="#fff"/>
  </svg>`;
