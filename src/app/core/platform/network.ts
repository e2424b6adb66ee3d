import { Service } from '@angular/core';
import { distinctUntilChanged, filter, map, Observable } from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Whether the phone has a connection. */
@Service()
export class Network {
  /** The state now, then each change. */
  private readonly connected = pluginEvents<boolean>(async (emit) => {
    const { Network } = await import('@capacitor/network');
    const listener = await Network.addListener('networkStatusChange', (status) =>
      emit(status.connected),
    );
    emit((await Network.getStatus()).connected);
    return listener;
  }).pipe(distinctUntilChanged());

  /** Tells at once when there is no connection to begin with. */
  readonly lost = this.when(false);
  readonly back = this.when(true);

  private when(state: boolean): Observable<void> {
    return this.connected.pipe(
      filter((connected) => connected === state),
      map(() => undefined),
    );
  }
}
