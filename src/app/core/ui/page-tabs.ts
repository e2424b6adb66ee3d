import {
  booleanAttribute,
  Component,
  ElementRef,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatorPipe } from '../texts/translator.pipe';

export interface PageTab<Tab> {
  tab: Tab;
  /** Of the text on it; what is no key stands there as it is. */
  name: string;
}

/** Tabs whose names stand under their own in a group of texts. */
export const tabsOf = <Tab extends string>(group: string, ...tabs: Tab[]): PageTab<Tab>[] =>
  tabs.map((tab) => ({ tab, name: `${group}.${tab}` }));

/**
 * The tabs inside a page, in a toolbar of its header; the one that opens begins at its top:
 *
 *     readonly tabs = tabsOf('my_leave', 'overviews', 'leaves');
 *     readonly tab = signal(this.tabs[0].tab);
 *
 *     <page-tabs [tabs]="tabs" [(tab)]="tab" (choose)="shown().reload()" />
 *
 * Where the names are long, `--tab-text` makes their letters smaller. `choose` tells of each tap, also of one on the tab that is open: leave it out where a tab need not
 * be loaded anew.
 */
@Component({
  selector: 'page-tabs',
  imports: [IonSegment, IonSegmentButton, TranslatorPipe],
  template: `
    <!-- A swipe would change the tab before the tap that ends it. -->
    <ion-segment [swipeGesture]="false" [scrollable]="scrollable()" [value]="$any(tab())">
      @for (one of tabs(); track $index) {
        <ion-segment-button [value]="$any(one.tab)" (click)="open(one.tab)">
          {{ one.name | translator }}
        </ion-segment-button>
      }
    </ion-segment>
  `,
  styles: `
    :host {
      display: block;
    }
    /* Each is as wide as its words, and all together as wide as the page. */
    ion-segment {
      display: flex;
    }
    ion-segment-button {
      flex: 1 1 auto;
    }
    .segment-scrollable > ion-segment-button {
      flex-shrink: 0;
      padding-inline: 6px;
    }
  `,
})
export class PageTabs<Tab> {
  readonly tabs = input.required<readonly PageTab<Tab>[]>();
  readonly tab = model.required<Tab>();
  /** For so many that the page is too narrow for them. */
  readonly scrollable = input(false, { transform: booleanAttribute });
  readonly choose = output<Tab>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected open(tab: Tab): void {
    // Tabs that stand among the rows of a page stay in sight. Nobody waits for the scrolling: the next
    // tap may be about what stands below the new tab.
    if (tab !== this.tab() && !this.element.closest('ion-content'))
      void this.element.closest('.ion-page')?.querySelector('ion-content')?.scrollToTop();
    this.tab.set(tab);
    this.choose.emit(tab);
  }
}
