import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Texts } from '../texts/texts.service';
import { webAddress } from './outside';
import { isIos, isPhone } from './platform';

/** A page in the window begins to load, or could not be loaded. */
export interface WindowEvent {
  type: 'loadstart' | 'loaderror';
  url: string;
}

/** What `cordova-plugin-inappbrowser` lays into the page of an installed app. */
interface PhoneWindow {
  addEventListener(
    type: WindowEvent['type'] | 'exit',
    listener: (event: { url: string; code?: number }) => void,
  ): void;
  close(): void;
}
interface Cordova {
  InAppBrowser: { open(url: string, target: string, options: string): PhoneWindow };
}

/** How iPhones call a page that gives way to the next one before it is there. */
const CANCELLED = -999;

/**
 * Pages of another server above the app, which follows where they lead and closes them itself.
 * `windows.open(url).subscribe({ next: ({ type, url }) => …, complete: () => … })` opens the window;
 * it completes when the user closes it, and who unsubscribes closes it.
 */
@Service()
export class WatchedWindow {
  private readonly texts = inject(Texts);

  open(address: string): Observable<WindowEvent> {
    return new Observable((subscriber) => {
      const url = webAddress(address);
      const tell = (event: WindowEvent) => subscriber.next(event);
      const end = () => subscriber.complete();
      return isPhone()
        ? openOnPhone(url, tell, end)
        : openInBrowser(url, tell, end, this.texts.get('button.close'));
    });
  }
}

type Open = (url: string, tell: (event: WindowEvent) => void, end: () => void) => () => void;

const openOnPhone: Open = (url, tell, end) => {
  const { InAppBrowser } = (window as unknown as { cordova: Cordova }).cordova;
  // Whoever used the phone before is not the one who goes on there.
  const options = ['location=no', 'clearcache=yes', 'clearsessioncache=yes'].concat(
    isIos() ? ['usewkwebview=yes', 'toolbar=no'] : 'hardwareback=yes',
  );
  const opened = InAppBrowser.open(url, '_blank', options.join());
  opened.addEventListener('loadstart', (event) => tell({ type: 'loadstart', url: event.url }));
  opened.addEventListener('loaderror', (event) => {
    if (event.code !== CANCELLED) tell({ type: 'loaderror', url: event.url });
  });
  opened.addEventListener('exit', end);
  return () => opened.close();
};

/** A frame over the whole page; it can be followed on the app's own server alone. */
function openInBrowser(...[url, tell, end, close]: [...Parameters<Open>, string]): () => void {
  const dialog = document.createElement('dialog');
  const frame = document.createElement('iframe');
  const button = document.createElement('button');
  const fill = { width: '100%', height: '100%', maxWidth: 'none', maxHeight: 'none', border: '0' };
  Object.assign(dialog.style, fill, { padding: '0', background: '#ffffff' });
  Object.assign(frame.style, fill);
  Object.assign(button.style, { position: 'absolute', insetBlockStart: '0', insetInlineEnd: '0' });
  button.textContent = close;
  button.onclick = end;
  dialog.oncancel = end;

  let last = url;
  const start = (url: string) => tell({ type: 'loadstart', url: (last = url) });
  frame.onload = () => {
    try {
      const page = frame.contentWindow as Window & { navigation?: EventTarget };
      // A redirection has led elsewhere.
      if (page.location.href !== last) start(page.location.href);
      page.navigation?.addEventListener('navigate', (event) =>
        start((event as Event & { destination: { url: string } }).destination.url),
      );
    } catch {
      // In place of a page that did not come, the browser shows one of its own, which nobody may look into.
      tell({ type: 'loaderror', url: last });
    }
  };
  frame.src = url;
  dialog.append(frame, button);
  document.body.append(dialog);
  dialog.showModal();
  start(url);
  return () => dialog.remove();
}
