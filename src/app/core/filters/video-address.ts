import { AppSettings } from '../settings/app-settings';
import { parseUrl } from './parse-url';

/**
 * Returns the address with which to embed a video, or undefined if it isn't on the build's video host. `text`
 * is the address itself, or the HTML that the host offers for embedding.
 */
export function videoAddress(text: string): string | undefined {
  const address = /<iframe[^>]* src="([^"]+)"/i.exec(text)?.[1] ?? text.trim();
  const url = parseUrl(address.replace(/^(https?:)?\/\//i, 'https://'));
  const { VIDEO_HOST: host } = AppSettings;
  if (url?.protocol !== 'https:' || (url.host !== host && !url.host.endsWith(`.${host}`)))
    return undefined;
  if (!url.searchParams.has('wmode')) url.searchParams.set('wmode', 'opaque');
  return url.href;
}
