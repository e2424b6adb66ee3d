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
 * Shows markup that a server sent: cleaned, and with links that open outside the app.
 * `findLinks` also makes links of the addresses and phone numbers in its text, `findLinks="onlyFull"`
 * of those alone that are written in full. `frames` lets in films and the like: only where the school
 * itself writes, as a frame can draw whatever it likes. `frames="videos"` lets in those alone that the
 * editor puts in.
 * `<server-markup [markup]="news.content" findLinks />`
 *
 * With a `pageAddress`, the markup is a whole page from there. It keeps its styles, which reach nothing else.
 * Of other markup, `base` tells where its relative addresses begin.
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
    showWordsOfMissingPictures(nativeElement);
    afterRenderEffect(() => {
      const address = this.pageAddress();
      if (!address) return;
      // The page may style its root, but not the box around it.
      const root = document.createElement('div');
      const shadow = root.attachShadow({ mode: 'open' });
      shadow.innerHTML = PAGE_STYLE;
      shadow.append(cleanPage(this.markup() ?? '', address, this.frames()));
      showWordsOfMissingPictures(shadow);
      nativeElement.replaceChildren(root);
      this.page = shadow;
    });
  }

  protected follow(tap: Event): void {
    const place = this.placeBehind(linkOf(tap));
    if (!place) return openLink(tap, this.outside);
    tap.preventDefault();
    tap.stopPropagation();
    place.scrollIntoView({ behavior: 'smooth' });
  }

  /** Where a table of contents leads within the page itself. */
  private placeBehind(address: string | undefined): Element | null | undefined {
    const [page, name] = address?.split('#') ?? [];
    if (!name || page !== this.pageAddress()?.split('#')[0]) return undefined;
    const id = CSS.escape(decodeURIComponent(name));
    return this.page?.querySelector(`[id="${id}"], [name="${id}"]`);
  }
}

/** What a whole page may choose otherwise. */
const PAGE_STYLE = `<style>
  body { margin: 0 }
  body > :first-child { margin-top: 0 }
  /* The end of a long page is laid out when the reader comes there. */
  body > :nth-child(n + 60) { content-visibility: auto; contain-intrinsic-block-size: auto 5em }
  :is(img, iframe, video) { max-width: 100%; border: 0 }
  img { height: auto }
  table { border-collapse: collapse }
  :is(td, th) { padding: 8px 12px; border: 1px solid #e2e0d7; text-align: start; vertical-align: top }
</style>`;

function showWordsOfMissingPictures(root: Node): void {
  root.addEventListener(
    'error',
    ({ target }) => {
      // The browser's sign for a missing picture tells nobody anything; its words may.
      if (target instanceof HTMLImageElement) target.replaceWith(target.alt);
    },
    // Caught on its way down, as this event does not rise.
    true,
  );
}
