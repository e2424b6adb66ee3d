import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Texts } from '../texts/texts.service';
import { webAddress } from './outside';
import { isIos, isPhone } from './platform';

/** A page in the window starts to load, or has failed to load. */
export interface WindowEvent {
  type: 'loadstart' | 'loaderror';
  url: string;
}

/** The plug-in `cordova-plugin-inappbrowser`, which the phone adds to the window of an installed app. */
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

/** The error of an iPhone for a page that is replaced by the next one while it loads. */
const CANCELLED = -999;

/**
 * Shows pages of another server in a window above the app, and reports each page that loads there:
 * `windows.open(url).subscribe({ next: ({ type, url }) => …, complete: () => … })`. Completes when the user
 * closes the window. Unsubscribe to close it yourself. Without need for the addresses, use `openInApp`.
 */
@Service()
export class WatchedWindow {
  private readonly texts = inject(Texts);

  open(address: string): Observable<WindowEvent> {
    return new Observable((subscriber) => {
      const url = webAddress(address);
      const emit = (event: WindowEvent) => subscriber.next(event);
      const complete = () => subscriber.complete();
      return isPhone()
        ? openOnPhone(url, emit, complete)
        : openInBrowser(url, emit, complete, this.texts.get('button.close'));
    });
  }
}

type Open = (url: string, emit: (event: WindowEvent) => void, complete: () => void) => () => void;

const openOnPhone: Open = (url, emit, complete) => {
  const { InAppBrowser } = (window as unknown as { cordova: Cordova }).cordova;
  // Clear the cache and the cookies, so that the former user of the phone is not signed in on the page.
  const options = ['location=no', 'clearcache=yes', 'clearsessioncache=yes'].concat(
    isIos() ? ['usewkwebview=yes', 'toolbar=no'] : 'hardwareback=yes',
  );
  const opened = InAppBrowser.open(url, '_blank', options.join());
  opened.addEventListener('loadstart', (event) => emit({ type: 'loadstart', url: event.url }));
  opened.addEventListener('loaderror', (event) => {
    if (event.code !== CANCELLED) emit({ type: 'loaderror', url: event.url });
  });
  opened.addEventListener('exit', complete);
  return () => opened.close();
};

/** Shows the pages in a frame. A browser reports their addresses only if they are from the app's own server. */
function openInBrowser(...[url, emit, complete, close]: [...Parameters<Open>, string]): () => void {
  const dialog = document.createElement('dialog');
  const frame = document.createElement('iframe');
  const button = document.createElement('button');
  const fill = { width: '100%', height: '100%', maxWidth: 'none', maxHeight: 'none', border: '0' };
  Object.assign(dialog.style, fill, { padding: '0', background: '#ffffff' });
  Object.assign(frame.style, fill);
  Object.assign(button.style, { position: 'absolute', insetBlockStart: '0', insetInlineEnd: '0' });
  button.textContent = close;
  button.onclick = complete;
  dialog.oncancel = complete;

  let last = url;
  const start = (url: string) => emit({ type: 'loadstart', url: (last = url) });
  frame.onload = () => {
    try {
      const page = frame.contentWindow as Window & { navigation?: EventTarget };
      // The server has redirected the frame.
      if (page.location.href !== last) start(page.location.href);
      page.navigation?.addEventListener('navigate', (event) =>
        start((event as Event & { destination: { url: string } }).destination.url),
      );
    } catch {
      // The page has failed to load. The browser shows its own error page, whose address the app can't read.
      emit({ type: 'loaderror', url: last });
    }
  };
  frame.src = url;
  dialog.append(frame, button);
  document.body.append(dialog);
  dialog.showModal();
  start(url);
  return () => dialog.remove();
}
