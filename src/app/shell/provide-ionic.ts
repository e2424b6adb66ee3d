import {
  EnvironmentProviders,
  makeEnvironmentProviders,
  provideAppInitializer,
} from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { initialize } from '@ionic/core/components';

const CONFIG = { mode: 'md', useSetInputAPI: true } as const;

/**
 * What the kit's own `provideIonicAngular` does, without modals and popovers: they are a fifth of
 * what a start would load. A component that injects `ModalController` names it in its `providers`.
 */
export const provideIonic = (): EnvironmentProviders =>
  makeEnvironmentProviders([
    { provide: ConfigToken, useValue: CONFIG },
    provideAppInitializer(() => {
      // The kit's styles hide its elements until they are said to draw themselves.
      document.documentElement.classList.add('ion-ce');
      initialize(CONFIG);
    }),
    provideComponentInputBinding(),
    AngularDelegate,
  ]);
