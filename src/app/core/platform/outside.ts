import { Service } from '@angular/core';
import { isPhone } from './platform';

/**
 * Leads out of the app: to the dialer, a new e-mail, web pages. What the phone can't do is logged:
 * the tap is left without effect.
 */
@Service()
export class Outside {
  call(number: string): Promise<void> {
    return attempt(() => launch(`tel:${encode(number.replace(/\s/g, ''))}`));
  }

  /** Starts a new message to the address in the user's own e-mail app. */
  mail(address: string): Promise<void> {
    return attempt(() => launch(`mailto:${encode(address)}`));
  }

  /** Shows a web page above the app, with a button that closes it. */
  openInApp(url: string): Promise<void> {
    return attempt(async () => {
      const address = webAddress(url);
      if (!isPhone()) return launch(address);
      const { DefaultWebViewOptions, InAppBrowser } = await import('@capacitor/inappbrowser');
      await InAppBrowser.openInWebView({
        url: address,
        options: { ...DefaultWebViewOptions, showURL: false, closeButtonText: 'CLOSE' },
      });
    });
  }

  /** Leaves the app for the system's browser, or for the app that the address belongs to. */
  openInBrowser(url: string): Promise<void> {
    return attempt(() => launch(webAddress(url)));
  }
}

/** Not every dialer and e-mail app reads an encoded "+" or "@". */
const encode = (text: string) => encodeURIComponent(text).replace(/%2B|%40/g, decodeURIComponent);

async function attempt(step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    console.warn(error);
  }
}

async function launch(url: string): Promise<void> {
  if (isPhone()) {
    const { AppLauncher } = await import('@capacitor/app-launcher');
    await AppLauncher.openUrl({ url });
  } else window.open(url, '_blank', 'noopener');
}

/** Schools write their site as "www.school.example" too. A script or a local file is no web page. */
function webAddress(text: string): string {
  const address = /^([a-z][a-z\d+-]*:|\/)/i.test(text) ? text : `http://${text}`;
  const url = new URL(address, document.baseURI);
  if (!/^(https?|ftp):$/.test(url.protocol)) throw new Error(`Not a web address: ${text}`);
  return url.href;
}
