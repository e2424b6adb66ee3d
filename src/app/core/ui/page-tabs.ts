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
  /** The text on the tab, or its key. */
  name: string;
}

/** Creates tabs whose texts are in the same group: the tab "leaves" shows the text `my_leave.leaves`. */
export const tabsOf = <Tab extends string>(group: string, ...tabs: Tab[]): PageTab<Tab>[] =>
  tabs.map((tab) => ({ tab, name: `${group}.${tab}` }));

/**
 * Tabs inside a page, in a toolbar of its header. When the user changes the tab, the page scrolls to the top:
 *
 *     readonly tabs = tabsOf('my_leave', 'overviews', 'leaves');
 *     readonly tab = signal(this.tabs[0].tab);
 *
 *     <page-tabs [tabs]="tabs" [(tab)]="tab" (choose)="shown().reload()" />
 *
 * `choose` emits at each tap, also on the open tab. Leave it out if a tab doesn't have to reload. For long
 * texts, set a smaller font size with `--tab-text`.
 */
@Component({
  selector: 'page-tabs',
  imports: [IonSegment, IonSegmentButton, TranslatorPipe],
  template: `
    <!-- With the swipe gesture, a tap would emit ionChange before its click, and open the tab twice. -->
    <ion-segment
      [swipeGesture]="false"
      [scrollable]="scrollable()"
      [value]="$any(tab())"
      (ionChange)="openByKey($any($event.detail.value))"
    >
      @for (item of tabs(); track $index) {
        <ion-segment-button [value]="$any(item.tab)" (click)="open(item.tab)">
          {{ item.name | translator }}
        </ion-segment-button>
      }
    </ion-segment>
  `,
  styles: `
    :host {
      display: block;
    }
    /* Each tab is as wide as its text, and all tabs together are as wide as the page. */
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
  /** For more tabs than fit on the screen. */
  readonly scrollable = input(false, { transform: booleanAttribute });
  readonly choose = output<Tab>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The keyboard changes the tab without a click. After a tap, the tab is already open. */
  protected openByKey(tab: Tab): void {
    if (tab !== this.tab()) this.open(tab);
  }

  protected open(tab: Tab): void {
    // Tabs inside the page's content would scroll away, so the page doesn't move for them. `open` doesn't
    // wait for the scrolling, because the user may already tap something in the new tab.
    if (tab !== this.tab() && !this.element.closest('ion-content'))
      void this.element.closest('.ion-page')?.querySelector('ion-content')?.scrollToTop();
    this.tab.set(tab);
    this.choose.emit(tab);
  }
}
