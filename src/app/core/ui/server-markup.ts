import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
} from '@angular/core';
import { cleanPage, Frames, withAddresses } from '../filters/clean-markup';
import { ParseHyperlinkPipe } from '../filters/parse-hyperlink.pipe';
import { SafeHtmlPipe } from '../filters/safe-html.pipe';
import { linkOf, openLink, Outside } from '../platform/outside';

/**
 * Shows HTML that a server sent. It removes dangerous parts, and opens links outside the app:
 * `<server-markup [markup]="news.content" findLinks />`
 *
 * - `findLinks` also makes links of the addresses and phone numbers in the text. `findLinks="onlyFull"` leaves
 *   out phone numbers and addresses such as "www.school.example".
 * - `frames` keeps iframes, for example with videos. Use it only for HTML that the school itself has written,
 *   because an iframe can show anything. `frames="videos"` keeps only the videos of our editor.
 * - `base` is the address that relative addresses in the HTML start from.
 * - `pageAddress` is for a whole HTML page: the address that it comes from. The page keeps its own styles,
 *   which don't affect the app.
 */
@Component({
  selector: 'server-markup',
  template: '',
  providers: [ParseHyperlinkPipe, SafeHtmlPipe],
  host: {
    class: 'formatted-text',
    '[class.whole-page]': '!!pageAddress()',
    dir: 'auto',
    '[innerHTML]': 'shown()',
    '(click)': 'follow($event)',
  },
})
export class ServerMarkup {
  readonly markup = input.required<string | null | undefined>();
  readonly findLinks = input<boolean | '' | 'onlyFull'>(false);
  readonly frames = input(false, {
    transform: (value: Frames | ''): Frames =>
      value === 'videos' ? value : booleanAttribute(value),
  });
  readonly pageAddress = input<string>();

  readonly base = input('');

  private readonly outside = inject(Outside);
  private page?: ShadowRoot;
  private readonly linked = inject(ParseHyperlinkPipe);
  private readonly cleaned = inject(SafeHtmlPipe);

  readonly shown = computed(() => {
    if (this.pageAddress()) return null;
    const [sent, base, find] = [this.markup(), this.base(), this.findLinks()];
    const markup = sent && base ? withAddresses(sent, base) : sent;
    return this.cleaned.transform(
      find === false ? markup : this.linked.transform(markup, find === 'onlyFull'),
      this.frames(),
    );
  });

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    describeMissingPictures(nativeElement);
    afterRenderEffect(() => {
      const address = this.pageAddress();
      if (!address) return;
      // The HTML page may style this element, but not the component's own element.
      const root = document.createElement('div');
      const shadow = root.attachShadow({ mode: 'open' });
      shadow.innerHTML = PAGE_STYLE;
      shadow.append(cleanPage(this.markup() ?? '', address, this.frames()));
      describeMissingPictures(shadow);
      nativeElement.replaceChildren(root);
      this.page = shadow;
    });
  }

  protected follow(tap: Event): void {
    const target = this.targetOf(linkOf(tap));
    if (!target) return openLink(tap, this.outside);
    tap.preventDefault();
    tap.stopPropagation();
    target.scrollIntoView({ behavior: 'smooth' });
  }

  /** Finds the target of a link within the HTML page, for example in a table of contents. */
  private targetOf(address: string | undefined): Element | null | undefined {
    const [page, name] = address?.split('#') ?? [];
    if (!name || page !== this.pageAddress()?.split('#')[0]) return undefined;
    const id = CSS.escape(decodeURIComponent(name));
    return this.page?.querySelector(`[id="${id}"], [name="${id}"]`);
  }
}

/** Default styles for a whole HTML page, which can override them. */
const PAGE_STYLE = `<style>
  body { margin: 0 }
  body > :first-child { margin-top: 0 }
  /* In a long page, the lower parts are laid out only when the user scrolls near them. */
  body > :nth-child(n + 60) { content-visibility: auto; contain-intrinsic-block-size: auto 5em }
  :is(img, iframe, video) { max-width: 100%; border: 0 }
  img { height: auto }
  table { border-collapse: collapse }
  :is(td, th) { padding: 8px 12px; border: 1px solid #e2e0d7; text-align: start; vertical-align: top }
</style>`;

function describeMissingPictures(root: Node): void {
  root.addEventListener(
    'error',
    ({ target }) => {
      // The picture's description is more useful than the browser's icon for a missing picture.
      if (target instanceof HTMLImageElement) target.replaceWith(target.alt);
    },
    // Listens in the capture phase, because this event doesn't bubble.
    true,
  );
}
