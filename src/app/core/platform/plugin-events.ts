import type { PluginListenerHandle } from '@capacitor/core';
import { Observable } from 'rxjs';

/** Returns the events of a plug-in as an observable. The plug-in loads on subscription. */
export function pluginEvents<Event>(
  listen: (emit: (event: Event) => void) => Promise<PluginListenerHandle>,
): Observable<Event> {
  return new Observable((subscriber) => {
    const listener = listen((event) => subscriber.next(event));
    listener.catch((error: unknown) => subscriber.error(error));
    return () => void listener.then((handle) => handle.remove()).catch(() => undefined);
  });
}
