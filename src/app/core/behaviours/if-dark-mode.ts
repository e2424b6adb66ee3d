import { computed, Directive, input } from '@angular/core';

/**
 * Shows its host in one theme only, the dark one unless told `false`; for pictures that come in pairs.
 * The theme is read when the value is bound: what already stands keeps its picture.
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
