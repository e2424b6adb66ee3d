import { Directive, inject, input } from '@angular/core';
import { HandOver, LumoraService } from './lumora.service';

/** Opens the partner's app at a tap: `<ion-item button [lumora-link]="{ Action: 'myschool' }">`. */
@Directive({ selector: '[lumora-link]', host: { '(click)': 'onClick()' } })
export class LumoraLink {
  private readonly lumora = inject(LumoraService);
  readonly params = input<HandOver | ''>('', { alias: 'lumora-link' });

  onClick(): void {
    void this.lumora.navigateToLumora(this.params());
  }
}
