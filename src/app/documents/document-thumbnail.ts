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

/** Caches the drawn first pages of PDFs, so that no file loads twice. Undefined if drawing has failed. */
@Service()
class DrawingCache {
  readonly drawings = new Map<string, string | undefined>();

  constructor() {
    const bus = inject(TopicBus);
    const accountChange = merge(bus.on('home_reload'), bus.on('login:success'));
    accountChange.subscribe(() => this.drawings.clear());
  }
}

/** PDFs are drawn one after the other, because several at once would block a slow phone. */
let lastDrawing = Promise.resolve();

/** After this time, in milliseconds, the next PDF no longer waits for a slow one. */
const MAX_WAIT = 2000;

/** The key in the cache. It doesn't contain the file's address, which can change with each reply. */
const keyOf = ({ id, file_size, created_at }: StudentDocument) =>
  [id, file_size, created_at].join();

/**
 * A small picture of a document, loaded when it becomes visible. Until then, or if there is no picture,
 * shows the icon of the file type.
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
  /** Cancels loading when the card leaves the screen, to save mobile data. */
  private loading = new AbortController();

  constructor() {
    const observer = new IntersectionObserver((changes) => {
      this.loading.abort();
      if (!changes.at(-1)?.isIntersecting) {
        if (!this.drawn()) this.picture.set(undefined);
      } else if (!this.picture()) {
        this.loading = new AbortController();
        this.fetch(this.loading.signal);
      }
    });
    observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => {
      observer.disconnect();
      this.loading.abort();
    });
  }

  private fetch(abortSignal: AbortSignal): void {
    const { attachment_url: url, content_type } = this.document();
    if (!url) return;
    if (isImage(content_type)) this.picture.set(url);
    else if (isPDF(content_type))
      lastDrawing = lastDrawing.then(() =>
        Promise.race([
          this.draw(url, abortSignal),
          new Promise<void>((resolve) => setTimeout(resolve, MAX_WAIT)),
        ]),
      );
  }

  private async draw(url: string, abortSignal: AbortSignal): Promise<void> {
    const key = keyOf(this.document());
    if (!this.drawings.has(key) && !abortSignal.aborted)
      await drawFirstPage(url, abortSignal).then(
        (drawing) => this.drawings.set(key, drawing),
        () => undefined,
      );
    this.picture.set(this.drawings.get(key));
  }
}
