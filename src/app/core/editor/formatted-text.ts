import { Editor, Extension, Extensions, Mark, Node } from '@tiptap/core';
import { Image } from '@tiptap/extension-image';
import { Paragraph } from '@tiptap/extension-paragraph';
import { Subscript } from '@tiptap/extension-subscript';
import { Superscript } from '@tiptap/extension-superscript';
import { TableKit } from '@tiptap/extension-table';
import { TextAlign } from '@tiptap/extension-text-align';
import { TextStyleKit } from '@tiptap/extension-text-style';
import { StarterKit } from '@tiptap/starter-kit';
import { VideoFrame } from './video-frame';

// The editor drops every tag and attribute that nothing here knows. What schools write in their web
// system goes beyond the tools of a phone: it has to survive a corrected typo.

const LOOKS = ['style', 'class', 'dir', 'align', 'valign', 'bgcolor', 'border', 'width', 'height'];

const Looks = Extension.create({
  name: 'looks',
  addGlobalAttributes: () => [
    {
      types: 'nodes',
      attributes: {
        looks: {
          parseHTML: (element) =>
            Object.fromEntries(LOOKS.map((name) => [name, element.getAttribute(name)])),
          renderHTML: ({ looks }) => looks as Record<string, string | null>,
        },
      },
    },
    { types: ['link'], attributes: { 'target-data': {} } },
  ],
});

const BLOCKS = 'p, div, ul, ol, table, h1, h2, h3, h4, h5, h6, hr, blockquote, pre, iframe';

/** Many texts have a `div` for each line. */
const Line = Paragraph.extend({
  addAttributes: () => ({
    tag: { default: 'p', parseHTML: (element) => element.localName, rendered: false },
  }),
  parseHTML: () => [
    { tag: 'p' },
    {
      tag: 'div, center',
      priority: 60,
      getAttrs: (element) => !element.querySelector(BLOCKS) && null,
    },
  ],
  renderHTML: ({ node, HTMLAttributes }) => [node.attrs['tag'] as string, HTMLAttributes, 0],
});

/** A `div` around several blocks. */
const Division = Node.create({
  name: 'division',
  group: 'block',
  content: 'block+',
  parseHTML: () => [{ tag: 'div' }],
  renderHTML: ({ HTMLAttributes }) => ['div', HTMLAttributes, 0],
});

const Font = Mark.create({
  name: 'font',
  addAttributes: () => ({ color: {}, face: {}, size: {} }),
  parseHTML: () => [{ tag: 'font' }],
  renderHTML: ({ HTMLAttributes }) => ['font', HTMLAttributes, 0],
});

/** All that a formatted text may hold. */
export const formattedText: Extensions = [
  Looks,
  StarterKit.configure({ link: { openOnClick: false }, paragraph: false }),
  Line,
  Division,
  Font,
  Image.configure({ inline: true, allowBase64: true }),
  Subscript,
  Superscript,
  // The kit's own view shows tables without their looks.
  TableKit.configure({ table: { View: null } }),
  TextAlign.configure({ types: ['heading', 'paragraph'] }),
  TextStyleKit,
  VideoFrame,
];

/** The text for others: nothing when nothing is written, and with blank lines that show everywhere. */
export const markupOf = (editor: Editor): string =>
  editor
    .getHTML()
    .replace(/(<p><\/p>)+$/, '')
    .replace(/(<p\b[^>]*>)(?=<\/p>)/g, '$1&nbsp;');

/**
 * Web pages and word processors copy their colours, fonts and margins along. Of what is pasted from
 * them only the emphasis stays; parts of a text of our own stay as they are.
 */
export function withoutForeignLooks(markup: string): string {
  if (markup.includes('data-pm-slice')) return markup;
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  for (const element of body.querySelectorAll<HTMLElement>('[style], [class]')) {
    const { fontStyle, fontWeight, textDecoration, verticalAlign } = element.style;
    element.removeAttribute('class');
    element.removeAttribute('style');
    Object.assign(element.style, { fontStyle, fontWeight, textDecoration, verticalAlign });
  }
  return body.innerHTML;
}
