import { Directive, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PartnerStatus } from './partner-status';

const isPartnerOn = () => toSignal(inject(PartnerStatus).isLumoraPluginEnabled);

/** Shows its host only to users of the partner learning service. */
@Directive({ selector: '[show-if-lumora-plugin-enabled]', host: { '[hidden]': '!isOn()' } })
export class ShowIfLumoraPluginEnabled {
  readonly isOn = isPartnerOn();
}

/** Hides its host from users of the partner learning service. */
@Directive({ selector: '[hide-if-lumora-enabled]', host: { '[hidden]': '!!isOn()' } })
export class HideIfLumoraEnabled {
  readonly isOn = isPartnerOn();
}
