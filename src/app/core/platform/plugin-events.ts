import type { PluginListenerHandle } from '@capacitor/core';
import { Observable } from 'rxjs';

/** Events of a plug-in as a stream; the plug-in is loaded when somebody listens. */
export function pluginEvents<Event>(
  listen: (emit: (event: Event) => void) => Promise<PluginListenerHandle>,
): Observable<Event> {
  return new Observable((subscriber) => {
    const listener = listen((event) => subscriber.next(event));
    listener.catch((error: unknown) => subscriber.error(error));
    return () => void listener.then((handle) => handle.remove()).catch(() => undefined);
  });
}
