import { computed, inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, merge, Subscription, timer } from 'rxjs';
import { Texts } from '../texts/texts.service';
import { isPhone } from './platform';

/** How long a busy phone may take until another app stands there. */
const LONGEST_WAY_OUT = 4000;

/**
 * Leads out of the app: to the dialer, a new e-mail, web pages. Each answers whether something
 * opened; what the phone can't do is logged. A page that matters says so then: a browser on a desk,
 * too, blocks a tab that opens long after the user's. Impatient taps open the same only once.
 */
@Service()
export class Outside {
  private readonly texts = inject(Texts);
  private readonly wayOut = signal<string | undefined>(undefined);
  private end?: Subscription;
  /** Something opens: until the user is back, or some seconds have passed and he is still here. */
  readonly isLeaving = computed(() => this.wayOut() !== undefined);

  call(number: string): Promise<boolean> {
    const address = `tel:${encode(number.replace(/\s/g, ''))}`;
    return this.leave(address, () => launch(address));
  }

  /** Starts a new message to the address in the user's own e-mail app. */
  mail(address: string): Promise<boolean> {
    const mail = `mailto:${encode(address)}`;
    return this.leave(mail, () => launch(mail));
  }

  /** Shows a web page above the app, with a button that closes it. */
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

  /** Leaves the app for the system's browser, or for the app that the address belongs to: see `onReturn`. */
  openInBrowser(url: string): Promise<boolean> {
    return this.leave(url, () => launch(webAddress(url)));
  }

  private async leave(address: string, step: () => Promise<void>): Promise<boolean> {
    if (address === this.wayOut()) return true;
    this.wayOut.set(address);
    const end = () => {
      this.end?.unsubscribe();
      this.wayOut.set(undefined);
    };
    this.end?.unsubscribe();
    this.end = merge(fromEvent(document, 'visibilitychange'), timer(LONGEST_WAY_OUT))
      .pipe(filter(() => !document.hidden))
      .subscribe(end);
    try {
      await step();
      return true;
    } catch (error) {
      console.warn(error);
      end();
      return false;
    }
  }
}

/**
 * For who comes back from the browser or another app, or takes the phone out again:
 * `onReturn(() => this.fees.reload())`, where a page's fields are made.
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
 * For taps on what somebody else has written: a link in it leads out of the app, and takes neither its
 * place nor the tap along. `(click)="openLink($event, outside)"` around it.
 */
export function openLink(tap: Event, outside: Outside): void {
  const link = linkAt(tap);
  if (!link) return;
  // Neither the web view nor what lies around the text may follow the tap.
  tap.preventDefault();
  tap.stopPropagation();

  const address = linkOf(tap) ?? '';
  // The schools' own editor names what a link does, whatever its address looks like.
  const action = link.getAttribute('target-data');
  if (action === 'mailopen') void outside.mail(namedBy(address));
  else if (action === 'call') void outside.call(namedBy(address));
  else if (action === 'webulr') void outside.openInApp(address);
  else if (/^mailto:/i.test(address)) void outside.mail(namedBy(address));
  else if (/^tel:/i.test(address)) void outside.call(namedBy(address));
  else if (/^(https?:|ftp:|www\.)/i.test(address)) void outside.openInBrowser(address);
}

/** The link of a text, a picture's area or a drawing: within a whole page, the target of a tap is the page. */
const linkAt = (tap: Event) =>
  tap
    .composedPath()
    .find(
      (element): element is Element => element instanceof Element && element.matches('a, area'),
    );

/** The address behind a tap, as it is written there. */
export function linkOf(tap: Event): string | undefined {
  const link = linkAt(tap);
  return link?.getAttribute('href') ?? link?.getAttribute('xlink:href') ?? undefined;
}

/** The number or mail address behind a link, as one would write it. */
function namedBy(address: string): string {
  const name = address.replace(/^(tel:|mailto:|.*\/)/i, '').replace(/\?.*/, '');
  try {
    return decodeURIComponent(name);
  } catch {
    // Not encoded: "100%@school.example".
    return name;
  }
}

/** Not every dialer and e-mail app reads an encoded "+" or "@". */
const encode = (text: string) => encodeURIComponent(text).replace(/%2B|%40/g, decodeURIComponent);

async function launch(url: string): Promise<void> {
  if (isPhone()) {
    const { AppLauncher } = await import('@capacitor/app-launcher');
    const { completed } = await AppLauncher.openUrl({ url });
    if (!completed) throw new Error('The phone has no app for this address.');
  } else {
    const tab = window.open(url, '_blank');
    if (!tab) throw new Error('The browser has blocked a new tab.');
    // "noopener" would do it, but hide whether there is a tab.
    tab.opener = null;
  }
}

/** Schools write their site as "www.school.example" too. A script or a local file is no web page. */
export function webAddress(text: string): string {
  const address = /^([a-z][a-z\d+-]*:|\/)/i.test(text) ? text : `http://${text}`;
  const url = new URL(address, document.baseURI);
  if (!/^(https?|ftp):$/.test(url.protocol)) throw new Error(`Not a web address: ${text}`);
  return url.href;
}
