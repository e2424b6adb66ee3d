import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PersistentStore } from '../store/persistent-store';
import { DebounceClick } from './debounce-click';
import { IfDarkMode } from './if-dark-mode';
import { DashboardLink } from '../store/stored';
import { LinkActivate } from './link-activate';

@Component({
  imports: [LinkActivate],
  template: `<section *linkActivate="link(); showToast: dimOnly()" style="margin-bottom: 10px">
    Fees
  </section>`,
})
class Tile {
  readonly link = signal<DashboardLink | string | undefined>(undefined);
  readonly dimOnly = signal(false);
}

describe('linkActivate', () => {
  const OFF = { enabled: false, disabledReason: 'Switched off' };
  let stored: Record<string, DashboardLink | undefined> | undefined;

  async function show(link: DashboardLink | string | undefined, dimOnly = false) {
    TestBed.configureTestingModule({
      providers: [{ provide: PersistentStore, useValue: { watch: () => stored } }],
    });
    const fixture = TestBed.createComponent(Tile);
    fixture.componentInstance.link.set(link);
    fixture.componentInstance.dimOnly.set(dimOnly);
    await fixture.whenStable();
    const tile = fixture.nativeElement as HTMLElement;
    return {
      fixture,
      text: () => tile.textContent.trim().replace(/\s+/g, ' '),
      isDimmed: () => !!tile.querySelector<HTMLElement>('section')?.inert,
      tile,
    };
  }

  it.each([
    { link: undefined, text: 'Fees', dimmed: false },
    { link: { access: false, enabled: true }, text: '', dimmed: false },
    { link: OFF, text: 'Fees Switched off', dimmed: true },
    { link: OFF, dimOnly: true, text: 'Fees', dimmed: true },
    { link: 'fees', links: { fees: OFF }, text: 'Fees Switched off', dimmed: true },
    { link: 'fees', links: {}, text: 'Fees', dimmed: false },
    { link: 'fees', links: undefined, text: '', dimmed: false },
  ])('$link of $links shows "$text"', async ({ link, links, dimOnly, text, dimmed }) => {
    stored = links;
    const shown = await show(link, dimOnly);
    expect(shown.text()).toBe(text);
    expect(shown.isDimmed()).toBe(dimmed);
  });

  it('shows the reason right below a disabled tile, and removes it when the feature is enabled again', async () => {
    const { fixture, tile, text } = await show(OFF);
    expect(tile.querySelector<HTMLElement>('section')!.style.marginBottom).toBe('0px');
    expect(tile.querySelector<HTMLElement>('diactivation-reason')!.style.marginBottom).toBe('10px');

    fixture.componentInstance.link.set({ enabled: true });
    await fixture.whenStable();
    expect(text()).toBe('Fees');
    expect(tile.querySelector<HTMLElement>('section')!.style.marginBottom).toBe('10px');
  });
});

it('debounceClick emits once for several quick taps, after the last one', () => {
  @Component({
    imports: [DebounceClick],
    template: '<button appDebounceClick (debounceClick)="count()">Save</button>',
  })
  class Form {
    readonly count = vi.fn();
  }
  vi.useFakeTimers();
  const fixture = TestBed.createComponent(Form);
  fixture.detectChanges();
  const button = (fixture.nativeElement as HTMLElement).querySelector('button')!;
  for (let tap = 0; tap < 5; tap++) {
    button.click();
    vi.advanceTimersByTime(100);
  }
  expect(fixture.componentInstance.count).not.toHaveBeenCalled();
  vi.advanceTimersByTime(200);
  expect(fixture.componentInstance.count).toHaveBeenCalledTimes(1);

  button.click();
  fixture.destroy();
  vi.advanceTimersByTime(1000);
  expect(fixture.componentInstance.count).toHaveBeenCalledTimes(1);
  vi.useRealTimers();
});

it.each([
  { theme: 'dark', shown: ['dark'] },
  { theme: 'light', shown: ['light'] },
  { theme: '', shown: [] },
])('the theme "$theme" shows the pictures $shown', ({ theme, shown }) => {
  @Component({
    imports: [IfDarkMode],
    template: `<i app-ng-if-dark-mode>dark</i><i [app-ng-if-dark-mode]="false">light</i>`,
  })
  class Pictures {}
  document.body.setAttribute('color-theme', theme);
  const fixture = TestBed.createComponent(Pictures);
  fixture.detectChanges();
  const pictures = [...(fixture.nativeElement as HTMLElement).querySelectorAll('i')];
  expect(
    pictures.filter((picture) => !picture.hidden).map(({ textContent }) => textContent),
  ).toEqual(shown);
});
