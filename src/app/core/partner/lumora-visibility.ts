import { Directive, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PartnerStatus } from './partner-status';

const isPartnerOn = () => toSignal(inject(PartnerStatus).isLumoraPluginEnabled);

/** Shows an element only to users of the partner's learning service: `<ion-card show-if-lumora-plugin-enabled>`. */
@Directive({ selector: '[show-if-lumora-plugin-enabled]', host: { '[hidden]': '!isOn()' } })
export class ShowIfLumoraPluginEnabled {
  readonly isOn = isPartnerOn();
}

/** Hides an element from users of the partner's learning service: `<ion-card hide-if-lumora-enabled>`. */
@Directive({ selector: '[hide-if-lumora-enabled]', host: { '[hidden]': '!!isOn()' } })
export class HideIfLumoraEnabled {
  readonly isOn = isPartnerOn();
}
