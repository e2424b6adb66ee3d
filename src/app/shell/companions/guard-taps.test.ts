/*
 * Checks which clicks still reach the page after `guardTaps` has filtered them. `tap` sends clicks
 * with chosen times and places, and a listener on the body records those that get through.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { guardTaps } from './guard-taps';

const FIRST = { timeStamp: 10_000, clientX: 100, clientY: 100, detail: 1 };

describe('guardTaps', () => {
  const clicks: number[] = [];
  // Runs once, because the listeners stay on the document; the body's listener also survives each
  // new `innerHTML`.
  beforeAll(() => {
    guardTaps(TestBed.inject(Router));
    document.body.addEventListener('click', ({ timeStamp }) => clicks.push(timeStamp));
  });
  beforeEach(() => void (clicks.length = 0));

  let time = 0;
  // The browser sets `timeStamp` itself, so the test overrides it on the event.
  const tap = (element: Element, { timeStamp, ...place }: typeof FIRST) => {
    const click = new MouseEvent('click', { bubbles: true, cancelable: true, ...place });
    element.dispatchEvent(Object.defineProperty(click, 'timeStamp', { value: time + timeStamp }));
  };

  it.each([
    { second: 'a quick tap in the same place', after: 300, counts: false },
    { second: 'a later tap', after: 360, counts: true },
    { second: 'a tap in another place', after: 300, clientX: 125, counts: true },
    { second: 'the click that a label sends to its checkbox', after: 5, counts: true },
    { second: 'a key press', after: 300, detail: 0, counts: true },
    {
      second: 'a tap on an element for quick taps',
      after: 300,
      on: '[quick-taps] b',
      counts: true,
    },
    { second: 'a tap in a text field', after: 300, on: 'input', counts: true },
    { second: 'a tap after typing', after: 300, types: true, counts: true },
  ])(
    'after a tap, $second counts: $counts',
    ({ after, on = 'button', types, counts, ...place }) => {
      // Moves the clock on, so that the last tap of the former case is too old to matter.
      time += 10_000;
      document.body.innerHTML = '<button></button><div quick-taps><b></b></div><input />';
      tap(document.querySelector('button')!, FIRST);
      if (types) document.dispatchEvent(new InputEvent('beforeinput', { data: '3' }));
      tap(document.querySelector(on)!, { ...FIRST, ...place, timeStamp: FIRST.timeStamp + after });
      expect(clicks).toHaveLength(counts ? 2 : 1);
    },
  );

  // An ignored tap also becomes the last one. The third is 600 ms after the first, but only 300 ms
  // after the second, which is below the limit of 350.
  it('counts three quick taps as one', () => {
    time += 10_000;
    document.body.innerHTML = '<button></button>';
    for (const after of [0, 300, 600])
      tap(document.querySelector('button')!, { ...FIRST, timeStamp: FIRST.timeStamp + after });
    expect(clicks).toHaveLength(1);
  });
});
