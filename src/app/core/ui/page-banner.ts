import { Component, computed, input, ViewEncapsulation } from '@angular/core';

/**
 * The top of a page about a person or a school: a coloured area or a cover picture, with a portrait on its
 * lower edge. The portrait must be the first element inside. Names follow below it.
 * `<page-banner [cover]="url"><img [schoolLogo]="logo" alt="" /><h1>Name</h1><p>More</p></page-banner>`
 */
@Component({
  selector: 'page-banner',
  template: '<ng-content />',
  host: { '[style.--cover]': 'picture()', '[class.covered]': '!!cover()' },
  encapsulation: ViewEncapsulation.None,
  styles: `
    page-banner {
      --band: 56px;
      --portrait: 88px;
      position: relative;
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      justify-items: center;
      padding: calc(var(--band) - var(--portrait) / 2) var(--space-m) var(--space-s);
      text-align: center;
    }
    page-banner.covered {
      --band: 200px;
      --portrait: 104px;
    }
    /* On a page without a bar, the area is higher, because buttons are on it. */
    ion-content:first-child > page-banner:not(.covered) {
      --band: 96px;
    }
    /* Darkens the picture, so that these buttons and the phone's clock are always readable. */
    ion-content:first-child > page-banner {
      --shade: rgb(0 0 0 / 45%);
    }
    page-banner::before {
      content: '';
      position: absolute;
      inset: 0 0 auto;
      height: var(--band);
      background: var(--header);
    }
    page-banner.covered::before {
      background:
        linear-gradient(var(--shade, transparent), transparent 96px),
        var(--cover) center / cover,
        var(--header);
    }
    page-banner::after {
      content: '';
      position: absolute;
      inset: calc(var(--band) - 20px) 0 auto;
      height: 21px;
      border-radius: 20px 20px 0 0;
      background: var(--page);
    }
    page-banner > :first-child {
      z-index: 1;
      --size: var(--portrait);
      width: var(--portrait);
      height: var(--portrait);
      margin-block-end: var(--space-m);
      border: 4px solid var(--page);
      border-radius: var(--radius-l);
      background: #ffffff;
      object-fit: contain;
    }
    page-banner > user-picture:first-child {
      border-radius: 50%;
      background: color-mix(in srgb, var(--colour) 16%, var(--surface));
    }
    page-banner > h1 {
      max-width: 100%;
      margin-block-end: var(--space-xs);
    }
    page-banner > p {
      margin: 0;
      color: var(--text-quiet);
    }
  `,
})
export class PageBanner {
  readonly cover = input<string | null>();
  readonly picture = computed(() => this.cover() && `url(${JSON.stringify(this.cover())})`);
}
