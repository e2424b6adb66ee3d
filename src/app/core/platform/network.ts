import { Service } from '@angular/core';
import { distinctUntilChanged } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Tells whether the phone has a connection: `inject(Network).connected.subscribe((connected) => …)`. */
@Service()
export class Network {
  /** Emits the current state, then each change. */
  readonly connected = pluginEvents<boolean>(async (emit) => {
    const { Network } = await import('@capacitor/network');
    const listener = await Network.addListener('networkStatusChange', (status) =>
      emit(status.connected),
    );
    emit((await Network.getStatus()).connected);
    return listener;
  }).pipe(distinctUntilChanged());
}
