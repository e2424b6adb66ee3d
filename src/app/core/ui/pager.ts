/*
 * Derives the page buttons from what the parent passes in, and holds one piece of state of its
 * own: whether a tap still waits for its rows. A tap goes through `selectPage`, which emits the
 * wanted page and marks the turn. The parent then has to pass back the new `page` and set `busy`.
 * When `busy` is false again, the effect ends the turn and scrolls up.
 */
import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { TranslatorPipe } from '../texts/translator.pipe';

/**
 * The page numbers below a long list. Use it with `loadPages`, whose comment has an example. A tap only emits
 * `change`. The marked number follows the input `page`. While the new page loads, the old rows are dimmed.
 * Then the page scrolls to its top.
 */
@Component({
  selector: 'qv-pager',
  imports: [IonIcon, TranslatorPipe],
  host: {
    class: 'qv-pager',
    'quick-taps': '',
    role: 'navigation',
    '[class.turning]': 'isTurning()',
  },
  template: `
    <button
      class="end"
      [disabled]="!canPrevious()"
      [attr.aria-label]="'pager.first' | translator"
      (click)="selectPage(1)"
    >
      1
    </button>
    <button
      [disabled]="!canPrevious()"
      [attr.aria-label]="'pager.previous' | translator"
      (click)="selectPage(page() - 1)"
    >
      <ion-icon [icon]="backIcon" flipRtl />
    </button>
    @for (number of pages(); track number) {
      <button
        [class.far]="number < page() - 1 || number > page() + 1"
        [attr.aria-current]="number === page() ? 'page' : null"
        [attr.aria-label]="'pager.page' | translator: { page: number }"
        (click)="selectPage(number)"
      >
        {{ number }}
      </button>
    }
    <button
      [disabled]="!canNext()"
      [attr.aria-label]="'pager.next' | translator"
      (click)="selectPage(page() + 1)"
    >
      <ion-icon [icon]="forwardIcon" flipRtl />
    </button>
    <button
      class="end"
      [disabled]="!canNext()"
      [attr.aria-label]="'pager.last' | translator"
      (click)="selectPage(totalPages())"
    >
      {{ totalPages() }}
    </button>
  `,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      container-type: inline-size;
      padding-inline: var(--space-m);
      font-size: min(var(--text-m), 20px);
    }
    button {
      display: grid;
      place-items: center;
      flex: 0 1 var(--touch);
      min-width: fit-content;
      height: var(--touch);
      padding: 0 0.2em;
      border-radius: var(--radius-s);
      color: var(--ink);
    }
    .end {
      border: 1px solid var(--line);
    }
    [aria-current] {
      font-weight: 650;
      color: var(--on-color);
      background: var(--ion-color-primary);
    }
    :disabled {
      opacity: 0.4;
    }
    @container (width < 20em) {
      .far {
        display: none;
      }
    }
  `,
})
export class PagerComponent {
  readonly size = input(0);
  readonly count = input(0);
  readonly page = input(1);
  // eslint-disable-next-line @angular-eslint/no-output-native
  readonly change = output<{ page: number }>();

  /** The rows of the new page are loading. */
  readonly busy = input(false);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * True from an accepted tap until its rows have loaded.
   */
  private readonly hasTurned = signal(false);
  /**
   * Needs both signals, because `busy` can also be true without a tap, for example in a first
   * load.
   */
  readonly isTurning = computed(() => this.hasTurned() && this.busy());

  /**
   * 45 rows with a size of 20 give 2.25, so 3 pages. An empty list still has page 1, and a size
   * below 1 never gets to the division.
   */
  readonly totalPages = computed(() =>
    this.size() < 1 ? 1 : Math.max(1, Math.ceil(this.count() / this.size()) || 1),
  );
  readonly canPrevious = computed(() => this.page() > 1);
  readonly canNext = computed(() => this.page() < this.totalPages());
  readonly pages = computed(() => pagesAround(this.page(), this.totalPages()));
  readonly backIcon = chevronBack;
  readonly forwardIcon = chevronForward;

  constructor() {
    effect(() => {
      // `busy` must be true by the time this runs after a tap. Otherwise the turn ends at once,
      // and the page scrolls before the new rows are there.
      if (!this.hasTurned() || this.busy()) return;
      // Without this reset, every later load would scroll the page, even one that no tap has
      // started.
      this.hasTurned.set(false);
      void this.element.closest('.ion-page')?.querySelector('ion-content')?.scrollToTop();
    });
  }

  selectPage(page: number): void {
    // The button of the current page stays enabled, so a tap on it ends here and neither emits nor
    // starts a turn.
    if (page < 1 || page > this.totalPages() || page === this.page()) return;
    this.change.emit({ page });
    this.hasTurned.set(true);
  }
}

/** Returns up to five page numbers, with the current one in the middle if possible. */
export function pagesAround(page: number, total: number): number[] {
  // Page 9 of 10 starts at min(7, 6) = 6, so the row stays full at the end. With 3 pages, the
  // second value is -1, and the outer `max` lifts it to 1.
  const first = Math.max(1, Math.min(page - 2, total - 4));
  return Array.from({ length: Math.min(5, total) }, (_, i) => first + i);
}
