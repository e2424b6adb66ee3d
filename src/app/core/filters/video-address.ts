import { AppSettings } from '../settings/app-settings';
import { parseUrl } from './parse-url';

/**
 * The address of a video to embed, or nothing when it does not lie on the build's video host. Takes
 * the address itself or the code for embedding that the host offers.
 */
export function videoAddress(text: string): string | undefined {
  const written = /<iframe[^>]* src="([^"]+)"/i.exec(text)?.[1] ?? text.trim();
  const url = parseUrl(written.replace(/^(https?:)?\/\//i, 'https://'));
  const { VIDEO_HOST: host } = AppSettings;
  if (url?.protocol !== 'https:' || (url.host !== host && !url.host.endsWith(`.${host}`)))
    return undefined;
  if (!url.searchParams.has('wmode')) url.searchParams.set('wmode', 'opaque');
  return url.href;
}
