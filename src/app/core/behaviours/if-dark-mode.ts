import { computed, Directive, input } from '@angular/core';

/**
 * Shows an element only in dark mode, or with `false` only in light mode. Use it where each theme has its
 * own picture: `<img app-ng-if-dark-mode …>` beside `<img [app-ng-if-dark-mode]="false" …>`. A picture that
 * is already on the page doesn't follow a later change of theme.
 */
@Directive({ selector: '[app-ng-if-dark-mode]', host: { '[hidden]': '!shown()' } })
export class IfDarkMode {
  readonly dark = input(true, {
    alias: 'app-ng-if-dark-mode',
    transform: (value: boolean | '') => value !== false,
  });
  readonly shown = computed(
    () => document.body.getAttribute('color-theme') === (this.dark() ? 'dark' : 'light'),
  );
}
