import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  Service,
  signal,
} from '@angular/core';
import { merge } from 'rxjs';
import { TopicBus } from '../core/bus/topic-bus';
import { getFileIcon, isImage, isPDF } from './file-types';
import { drawFirstPage } from './pdf';
import { StudentDocument } from './student-doc.service';

/** The drawn first pages of PDFs, so that no file is fetched twice. Undefined if a page can't be drawn. */
@Service()
class DrawingCache {
  readonly drawings = new Map<string, string | undefined>();

  constructor() {
    const bus = inject(TopicBus);
    const accountChange = merge(bus.on('home_reload'), bus.on('login:success'));
    accountChange.subscribe(() => this.drawings.clear());
  }
}

/** They are drawn one after the other: side by side they would stall a slow phone. */
let turn = Promise.resolve();

/** How long one that doesn't come holds up the others, in milliseconds. */
const LONGEST_TURN = 2000;

/** The file's address may be another one each time. */
const keyOf = ({ id, file_size, created_at }: StudentDocument) =>
  [id, file_size, created_at].join();

/**
 * A small picture of a document, fetched when it comes into view. Until then, and where there is
 * none, the icon of its type stands there.
 */
@Component({
  selector: 'document-thumbnail',
  template: `
    @if (picture(); as url) {
      <img class="picture" alt="" [src]="url" [hidden]="!drawn()" (load)="drawn.set(true)" />
    }
    <img class="icon" alt="" [class.badge]="drawn()" [src]="icon()" />
  `,
  host: { 'aria-hidden': 'true' },
  styles: `
    :host {
      position: relative;
      display: block;
      flex: none;
      width: 48px;
      height: 48px;
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
    }
    .picture {
      border: 1px solid var(--line);
      border-radius: var(--radius-s);
      object-fit: cover;
    }
    .badge {
      position: absolute;
      inset-block-end: -4px;
      inset-inline-start: -4px;
      width: 22px;
      height: 22px;
    }
  `,
})
export class DocumentThumbnail {
  private readonly drawings = inject(DrawingCache).drawings;
  readonly document = input.required<StudentDocument>();
  protected readonly icon = computed(() => getFileIcon(this.document().content_type));
  protected readonly picture = signal<string | undefined>(undefined);
  protected readonly drawn = signal(false);
  /** Ends when the card leaves the screen: nobody pays for what he doesn't see. */
  private view = new AbortController();

  constructor() {
    const observer = new IntersectionObserver((changes) => {
      this.view.abort();
      if (!changes.at(-1)?.isIntersecting) {
        if (!this.drawn()) this.picture.set(undefined);
      } else if (!this.picture()) {
        this.view = new AbortController();
        this.fetch(this.view.signal);
      }
    });
    observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => {
      observer.disconnect();
      this.view.abort();
    });
  }

  private fetch(left: AbortSignal): void {
    const { attachment_url: url, content_type } = this.document();
    if (!url) return;
    if (isImage(content_type)) this.picture.set(url);
    else if (isPDF(content_type))
      turn = turn.then(() =>
        Promise.race([
          this.draw(url, left),
          new Promise<void>((resolve) => setTimeout(resolve, LONGEST_TURN)),
        ]),
      );
  }

  private async draw(url: string, left: AbortSignal): Promise<void> {
    const key = keyOf(this.document());
    if (!this.drawings.has(key) && !left.aborted)
      await drawFirstPage(url, left).then(
        (drawing) => this.drawings.set(key, drawing),
        () => undefined,
      );
    this.picture.set(this.drawings.get(key));
  }
}
