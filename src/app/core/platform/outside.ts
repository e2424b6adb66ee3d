import { computed, inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, merge, Subscription, timer } from 'rxjs';
import { Texts } from '../texts/texts.service';
import { isPhone } from './platform';

/** How long a busy phone may need to show another app, in milliseconds. */
const OPENING_TIMEOUT = 4000;

/**
 * Opens the dialer, an e-mail app or a web page: `void this.outside.openInBrowser(url)`. Several quick taps
 * open an address only once. Each method returns false if nothing has opened, for example because the browser
 * blocks a new tab long after the user's tap.
 */
@Service()
export class Outside {
  private readonly texts = inject(Texts);
  private readonly openingAddress = signal<string | undefined>(undefined);
  private waiting?: Subscription;
  /** Something is opening. Ends when the user returns, or if the app is still visible after 4 seconds. */
  readonly isLeaving = computed(() => this.openingAddress() !== undefined);

  call(number: string): Promise<boolean> {
    const address = `tel:${encode(number.replace(/\s/g, ''))}`;
    return this.leave(address, () => launch(address));
  }

  /** Starts a message to the address in the user's e-mail app. */
  mail(address: string): Promise<boolean> {
    const mail = `mailto:${encode(address)}`;
    return this.leave(mail, () => launch(mail));
  }

  /** Shows a web page inside the app, with a button that closes it. */
  openInApp(url: string): Promise<boolean> {
    return this.leave(`above ${url}`, async () => {
      const address = webAddress(url);
      if (!isPhone()) return launch(address);
      const { DefaultWebViewOptions, InAppBrowser } = await import('@capacitor/inappbrowser');
      await InAppBrowser.openInWebView({
        url: address,
        options: {
          ...DefaultWebViewOptions,
          showURL: false,
          closeButtonText: this.texts.get('button.close'),
        },
      });
    });
  }

  /** Opens an address in the phone's browser, or in the app to which it belongs. See also `onReturn`. */
  openInBrowser(url: string): Promise<boolean> {
    return this.leave(url, () => launch(webAddress(url)));
  }

  private async leave(address: string, open: () => Promise<void>): Promise<boolean> {
    if (address === this.openingAddress()) return true;
    this.openingAddress.set(address);
    const end = () => {
      this.waiting?.unsubscribe();
      this.openingAddress.set(undefined);
    };
    this.waiting?.unsubscribe();
    this.waiting = merge(fromEvent(document, 'visibilitychange'), timer(OPENING_TIMEOUT))
      .pipe(filter(() => !document.hidden))
      .subscribe(end);
    try {
      await open();
      return true;
    } catch (error) {
      console.warn(error);
      end();
      return false;
    }
  }
}

/**
 * Runs when the user returns to the app, for example from the browser:
 * `onReturn(() => this.fees.reload())`. Call it in a field of the page or in its constructor.
 */
export function onReturn(act: () => void): void {
  fromEvent(document, 'visibilitychange')
    .pipe(
      filter(() => !document.hidden),
      takeUntilDestroyed(),
    )
    .subscribe(act);
}

/**
 * For texts that other people have written: `<div (click)="openLink($event, outside)">…</div>`. Opens a
 * tapped link outside the app. Without this, the link would replace the app. `<server-markup>` does it too.
 */
export function openLink(tap: Event, outside: Outside): void {
  const link = linkAt(tap);
  if (!link) return;
  // The app must not navigate to the link, and elements around the text must not react to the tap.
  tap.preventDefault();
  tap.stopPropagation();

  const address = linkOf(tap) ?? '';
  // The editor of the schools' web system stores here what the link does. The address may not show it.
  const action = link.getAttribute('target-data');
  if (action === 'mailopen') void outside.mail(recipientIn(address));
  else if (action === 'call') void outside.call(recipientIn(address));
  else if (action === 'webulr') void outside.openInApp(address);
  else if (/^mailto:/i.test(address)) void outside.mail(recipientIn(address));
  else if (/^tel:/i.test(address)) void outside.call(recipientIn(address));
  else if (/^(https?:|ftp:|www\.)/i.test(address)) void outside.openInBrowser(address);
}

/** Finds the tapped link. In a shadow root, the target of the event is the host, so search the whole path. */
const linkAt = (tap: Event) =>
  tap
    .composedPath()
    .find(
      (element): element is Element => element instanceof Element && element.matches('a, area'),
    );

/** The address of the tapped link, exactly as it is written in the HTML. */
export function linkOf(tap: Event): string | undefined {
  const link = linkAt(tap);
  return link?.getAttribute('href') ?? link?.getAttribute('xlink:href') ?? undefined;
}

/** The phone number or the e-mail address in the address of a link. */
function recipientIn(address: string): string {
  const name = address.replace(/^(tel:|mailto:|.*\/)/i, '').replace(/\?.*/, '');
  try {
    return decodeURIComponent(name);
  } catch {
    // The address is not encoded: "100%@school.example".
    return name;
  }
}

/** Some dialers and e-mail apps don't understand an encoded "+" or "@". */
const encode = (text: string) => encodeURIComponent(text).replace(/%2B|%40/g, decodeURIComponent);

async function launch(url: string): Promise<void> {
  if (isPhone()) {
    const { AppLauncher } = await import('@capacitor/app-launcher');
    const { completed } = await AppLauncher.openUrl({ url });
    if (!completed) throw new Error('The phone has no app for this address.');
  } else {
    const tab = window.open(url, '_blank');
    if (!tab) throw new Error('The browser has blocked a new tab.');
    // Protects the app from the new page. "noopener" does it too, but then `open` doesn't return the tab.
    tab.opener = null;
  }
}

/** Completes an address such as "www.school.example". Throws an error for scripts and local files. */
export function webAddress(text: string): string {
  const address = /^([a-z][a-z\d+-]*:|\/)/i.test(text) ? text : `http://${text}`;
  const url = new URL(address, document.baseURI);
  if (!/^(https?|ftp):$/.test(url.protocol)) throw new Error(`Not a web address: ${text}`);
  return url.href;
}
