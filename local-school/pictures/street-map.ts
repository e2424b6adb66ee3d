/*
 * Builds a page that moves the bus by itself: the line number is written into the page, and its
 * script works out the position from the clock every second. No position is stored or requested,
 * so viewers whose clocks agree see the bus in the same place. A round takes 180000 ms, three
 * minutes, and `line / 7` gives the lines different starts.
 */
import { CLOTHES, pick } from './colours.ts';

/** Round trips through the town, from the school and back to it. */
const TRIPS = [
  'M200 330H60V70H340V330z',
  'M200 330V200H60V460H340V330z',
  'M200 330H340V460H200V70H60V330z',
];

/**
 * Made once and shared by the pages of all lines.
 */
const houses = Array.from({ length: 24 }, (_, index) => {
  // The gaps between the blocks are the streets, and `TRIPS` runs along their middles: the first
  // block ends at x = 46 and the next begins at 74, around 60. Change both together.
  const [x, y] = [(index % 4) * 140 - 66, Math.floor(index / 4) * 130 - 46];
  return `<path d="M${x} ${y}h112v102h-112z" fill="${index % 5 === 2 ? '#cfe3c0' : '#e9e4d8'}"/>`;
}).join('');

/** A page with a map on which a bus moves. The time decides where the bus is. */
export const streetMap = (line: number): string => `<!doctype html>
<meta name="viewport" content="width=device-width" />
<title>Line ${line}</title>
<style>
  html, body, svg { display: block; width: 100%; height: 100%; margin: 0 }
  text { font: 700 15px system-ui; text-anchor: middle; fill: #fff }
  #bus { transition: transform 1s linear }
</style>
<svg viewBox="0 0 400 530" preserveAspectRatio="xMidYMid slice">
  <path d="M-400-400h1200v1400h-1200z" fill="#faf8f2"/>${houses}
  <path d="M-400 270Q200 240 300 400T800 520" fill="none" stroke="#a9d0e0" stroke-width="26"/>
  <path id="trip" d="${pick(TRIPS, line)}" fill="none" stroke="${pick(CLOTHES, line)}" stroke-width="7" stroke-linejoin="round" opacity=".6"/>
  <path d="M182 322 200 308l18 14v24h-36z" fill="#7d4434"/>
  <g id="bus"><rect x="-27" y="-15" width="54" height="30" rx="8" fill="${pick(CLOTHES, line)}" stroke="#fff" stroke-width="3"/><text y="6">${line}</text></g>
</svg>
<script>
  const move = () => {
    const way = (Date.now() / 180000 + ${line} / 7) % 1;
    const { x, y } = trip.getPointAtLength(way * trip.getTotalLength());
    bus.style.transform = 'translate(' + x + 'px,' + y + 'px)';
  };
  move();
  setInterval(move, 1000);
</script>
`;
