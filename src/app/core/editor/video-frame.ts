import { mergeAttributes, Node } from '@tiptap/core';
import { videoAddress } from '../filters/video-address';

const addressOf = (frame: Element) => videoAddress(frame.getAttribute('src') ?? '');

/** An embedded video. The editor removes all other frames from a text. */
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
