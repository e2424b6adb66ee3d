import { mergeAttributes, Node } from '@tiptap/core';
import { parseUrl } from '../filters/parse-url';
import { AppSettings } from '../settings/app-settings';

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

const addressOf = (frame: Element) => videoAddress(frame.getAttribute('src') ?? '');

/** Embedded videos; frames from anywhere else are dropped. */
export const VideoFrame = Node.create({
  name: 'videoFrame',
  group: 'block',
  atom: true,
  addAttributes: () => ({ src: { parseHTML: addressOf } }),
  parseHTML: () => [{ tag: 'iframe', getAttrs: (frame) => !!addressOf(frame) && null }],
  renderHTML: ({ HTMLAttributes }) => [
    'iframe',
    mergeAttributes(HTMLAttributes, { allowfullscreen: '' }),
  ],
});
