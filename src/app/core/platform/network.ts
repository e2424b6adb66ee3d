import { Service } from '@angular/core';
import { distinctUntilChanged } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Whether the phone has a connection. */
@Service()
export class Network {
  /** The state now, then each change. */
  readonly connected = pluginEvents<boolean>(async (emit) => {
    const { Network } = await import('@capacitor/network');
    const listener = await Network.addListener('networkStatusChange', (status) =>
      emit(status.connected),
    );
    emit((await Network.getStatus()).connected);
    return listener;
  }).pipe(distinctUntilChanged());
}
