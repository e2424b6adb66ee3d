import { mergeAttributes, Node } from '@tiptap/core';
import { parseUrl } from '../filters/parse-url';
import { AppSettings } from '../settings/app-settings';

/** The address of a video to embed, or nothing when it does not lie on the build's video host. */
export function videoAddress(text: string | null): string | undefined {
  const url = parseUrl(text);
  const { VIDEO_HOST: host } = AppSettings;
  if (url?.protocol !== 'https:' || (url.host !== host && !url.host.endsWith(`.${host}`)))
    return undefined;
  if (!url.searchParams.has('wmode')) url.searchParams.set('wmode', 'opaque');
  return url.href;
}

/** Embedded videos; frames from anywhere else are dropped. */
export const VideoFrame = Node.create({
  name: 'videoFrame',
  group: 'block',
  atom: true,
  addAttributes: () => ({ src: {}, width: {}, height: {} }),
  parseHTML: () => [
    {
      tag: 'iframe',
      getAttrs: (frame) => {
        const src = videoAddress(frame.getAttribute('src'));
        return src ? { src } : false;
      },
    },
  ],
  renderHTML: ({ HTMLAttributes }) => [
    'iframe',
    mergeAttributes(HTMLAttributes, { allowfullscreen: '' }),
  ],
});
