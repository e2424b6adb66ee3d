import {
  EnvironmentProviders,
  makeEnvironmentProviders,
  provideAppInitializer,
} from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { initialize } from '@ionic/core/components';

const CONFIG = { mode: 'md', useSetInputAPI: true } as const;

/**
 * Like the UI kit's `provideIonicAngular`, but without modals and popovers: they would be a fifth of the code
 * that the app loads at its start. A component that uses `ModalController` must add it to its `providers`.
 */
export const provideIonic = (): EnvironmentProviders =>
  makeEnvironmentProviders([
    { provide: ConfigToken, useValue: CONFIG },
    provideAppInitializer(() => {
      // `provideIonicAngular` adds this class, too. The UI kit's styles use it.
      document.documentElement.classList.add('ion-ce');
      initialize(CONFIG);
    }),
    provideComponentInputBinding(),
    AngularDelegate,
  ]);
