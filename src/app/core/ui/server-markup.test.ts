/*
 * Renders `ServerMarkup` with real markup and checks what is left in the DOM and where a tapped
 * link leads. `show` covers markup that is bound as HTML, and `showPage` covers a whole page in a
 * shadow root. Both replace `Outside` with a fake that writes each call to the shared list
 * `opened`, so tests that read the list have to empty it first.
 */
import { TestBed } from '@angular/core/testing';
import { Frames } from '../filters/clean-markup';
import { Outside } from '../platform/outside';
import { ServerMarkup } from './server-markup';

const opened: string[] = [];
const outside = Object.fromEntries(
  ['call', 'mail', 'openInApp', 'openInBrowser'].map((way) => [
    way,
    (to: string) => void opened.push(`${way} ${to}`),
  ]),
);

/**
 * Frames are kept here unless a test says otherwise, while the component's own default removes
 * them. Call it once per test, because `TestBed` can't be configured again after it has created a
 * component.
 */
function show(markup: string, findLinks = false, frames: Frames = true): HTMLElement {
  TestBed.configureTestingModule({ providers: [{ provide: Outside, useValue: outside }] });
  const fixture = TestBed.createComponent(ServerMarkup);
  fixture.componentRef.setInput('markup', markup);
  fixture.componentRef.setInput('findLinks', findLinks);
  fixture.componentRef.setInput('frames', frames);
  fixture.detectChanges();
  return fixture.nativeElement as HTMLElement;
}

// The whole inner HTML is compared, so leftovers fail, too. A form loses its tag but keeps its
// content, while a script or style goes with its content. Browsers ignore a leading space and line
// breaks within a scheme, so the split "javascript:" has to be recognised as well.
it.each([
  ['<script>steal()</script>hello', 'hello'],
  ['<img src="x" onerror="steal()">', '<img src="x">'],
  ['<svg><script>steal()</script></svg><math><mi xlink:href="data:x">m</mi></math>', ''],
  ['<a href="javascript:steal()">a</a>', '<a>a</a>'],
  ['<a href=" java\nscript:steal()">a</a>', '<a>a</a>'],
  ['<form action="//evil.example"><b>Password</b></form>', '<b>Password</b>'],
  ['<style>ion-app { display: none }</style>', ''],
  ['<p id="main">taken name</p>', '<p>taken name</p>'],
  ['<iframe srcdoc="<script>steal()</script>"></iframe>', ''],
  ['<iframe src="javascript:steal()"></iframe>', ''],
  ['<iframe src="/tabs/home"></iframe>', ''],
  ['<button popovertarget="x">a</button>', '<button>a</button>'],
  ['<base href="https://evil.example"><p>all links</p>', '<p>all links</p>'],
])('removes dangerous parts from %s', (markup, shown) =>
  expect(show(markup).innerHTML).toBe(shown),
);

// Inline styles and `target-data` have to survive. The link tests below depend on the latter.
it.each([
  '<h2 style="color: red">Trip</h2><table><tbody><tr><td colspan="2"><b>9:00</b></td></tr></tbody></table>',
  '<a href="5551234" target-data="call">Call</a><img src="https://a.example/x.png" alt="Map">',
])('keeps %s', (markup) => expect(show(markup).innerHTML).toBe(markup));

it.each([
  ['//films.example/1', 'https://films.example/1'],
  // A browser would read this address as a page of the app.
  ['http:/tabs/home', 'http://tabs/home'],
])('keeps a video from another site in a sandbox: %s', (address, src) => {
  const frame = show(`<iframe src="${address}"></iframe>`).querySelector('iframe');
  expect(frame?.src).toBe(src);
  // The exact list matters: one more permission, such as `allow-top-navigation`, could let the
  // frame replace the app.
  expect(frame?.getAttribute('sandbox')).toBe('allow-scripts allow-same-origin');
});

it('shows the description of a missing picture', () => {
  const element = show('<p><img src="https://a.example/x.png" alt="The new hall"></p>');
  // This event doesn't bubble, just like a real loading error, so only a capturing listener on the
  // host gets it.
  element.querySelector('img')!.dispatchEvent(new Event('error'));
  expect(element.innerHTML).toBe('<p>The new hall</p>');
});

it('removes all frames by default', () => {
  const markup = '<p>hello</p><iframe src="https://films.example/1"></iframe>';
  expect(show(markup, false, false).innerHTML).toBe('<p>hello</p>');
});

// The last host merely begins with an accepted name, so comparing only the start of the address
// would let it through.
it('can keep only the videos of the editor', () => {
  const hosts = ['videos.example', 'www.videos.example', 'evil.example', 'videos.example.evil'];
  const markup = hosts.map((host) => `<iframe src="//${host}/1"></iframe>`).join('');
  const frames = [...show(markup, false, 'videos').querySelectorAll('iframe')];
  expect(frames.map(({ src }) => new URL(src).host)).toEqual(hosts.slice(0, 2));
});

// A mail link loses its "?subject=x". With `target-data="call"`, the number is taken from the end
// of a web address. "%20" is decoded, but "50%off" is no valid encoding and has to stay as it is
// instead of causing an error. The plain address becomes a link because `findLinks` is on. For
// `undefined`, nothing may open.
it.each([
  ['<a href="https://a.example/x"><b>a</b></a>', 'openInBrowser https://a.example/x'],
  ['<a href="//a.example/x">a</a>', 'openInBrowser https://a.example/x'],
  ['<a href="www.a.example">a</a>', 'openInBrowser www.a.example'],
  ['<a href="mailto:hart@a.example?subject=x">a</a>', 'mail hart@a.example'],
  ['<a href="tel:030/1234">a</a>', 'call 030/1234'],
  ['<a href="http://school.example/5551234" target-data="call">a</a>', 'call 5551234'],
  ['<a href="tel:+44%20113555" target-data="call">a</a>', 'call +44 113555'],
  [
    '<a href="mailto:head%26office@a.example" target-data="mailopen">a</a>',
    'mail head&office@a.example',
  ],
  ['<a href="mailto:50%off@a.example">a</a>', 'mail 50%off@a.example'],
  ['<a href="https://a.example" target-data="webulr">a</a>', 'openInApp https://a.example'],
  ['hart@a.example', 'mail hart@a.example'],
  ['<a href="/tabs/home">a</a>', undefined],
])('opens %s with: %s', (markup, way) => {
  opened.length = 0;
  const element = show(markup, true);
  const around = vi.fn();
  // Stands for a tappable card around the markup, which must not react to a tap on a link.
  const card = document.createElement('div');
  card.addEventListener('click', around);
  card.append(element);

  const tap = new MouseEvent('click', { bubbles: true, cancelable: true });
  // Taps the inner `<b>` if there is one, so the link has to be found from an element inside it.
  (element.querySelector('a b') ?? element.querySelector('a'))!.dispatchEvent(tap);

  expect(opened).toEqual(way ? [way] : []);
  expect(tap.defaultPrevented, 'the web view stays').toBe(true);
  expect(around, 'the card around it').not.toHaveBeenCalled();
});

describe('a whole page', () => {
  // Waits until the fixture is stable, because the page is built in an effect after rendering. It
  // sits in the shadow root of the host's first child.
  async function showPage(markup: string): Promise<ShadowRoot> {
    TestBed.configureTestingModule({ providers: [{ provide: Outside, useValue: outside }] });
    const fixture = TestBed.createComponent(ServerMarkup);
    fixture.componentRef.setInput('markup', markup);
    fixture.componentRef.setInput('pageAddress', 'https://learn.example/pages/7');
    await fixture.whenStable();
    return (fixture.nativeElement as HTMLElement).firstElementChild!.shadowRoot!;
  }

  it('keeps its styles, but no scripts', async () => {
    const page = await showPage(
      '<head><style>h1 { color: red }</style><script>steal()</script></head><h1 onclick="steal()">A</h1>',
    );
    expect(page.querySelector('head style')?.textContent).toBe('h1 { color: red }');
    expect(page.querySelector('h1')?.outerHTML).toBe('<h1>A</h1>');
    expect(page.querySelector('script')).toBeNull();
  });

  it('reads addresses relative to its own, and opens links outside the app', async () => {
    opened.length = 0;
    const page = await showPage(
      '<img src="a.png" usemap="#m"><map name="m"><area href="/b"></map><a href="/b" popover>b</a>',
    );
    // "a.png" replaces the last part of the address, the 7, whereas "/b" below starts from the
    // root of the site.
    expect(page.querySelector('img')?.src).toBe('https://learn.example/pages/a.png');
    expect(page.querySelector('[popover]')).toBeNull();
    for (const link of ['a', 'area']) {
      // Without `composed`, the click would end at the shadow root and never reach the host's
      // listener.
      const tap = new MouseEvent('click', { bubbles: true, cancelable: true, composed: true });
      page.querySelector(link)!.dispatchEvent(tap);
      // `splice(0)` returns the calls and also empties the list for the next link.
      expect([opened.splice(0), tap.defaultPrevented], link).toEqual([
        ['openInBrowser https://learn.example/b'],
        true,
      ]);
    }
  });
});
