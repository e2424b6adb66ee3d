export const SKINS = ['#f6d0b1', '#eab894', '#d19a6f', '#a86f47', '#7a4b2c'];
export const HAIRS = ['#2a2220', '#4a3226', '#7a4b2a', '#b07a3c', '#3b3b44'];
export const CLOTHES = [
  '#2f6f7e',
  '#b4532a',
  '#5b5ea6',
  '#3f7d4e',
  '#a33f5f',
  '#c08a1e',
  '#46566b',
];
export const WALLS = ['#dcebee', '#f4e6d8', '#e6e4f2', '#e0efdf', '#f3e1e6', '#f5edd3'];

/** Picks a colour: always the same for the same number. `step` changes the order of the colours. */
export const pick = (colours: string[], number: number, step = 1): string =>
  colours[(number * step + (number >> 2)) % colours.length];
