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

// The editor removes every tag and attribute that no extension declares. Schools also write texts in their
// web system, which can format more than this toolbar. If a user corrects a typo in such a text, the text
// must keep its formatting.

const FORMATTING_ATTRIBUTES = [
  'style',
  'class',
  'dir',
  'align',
  'valign',
  'bgcolor',
  'border',
  'width',
  'height',
];

const Formatting = Extension.create({
  name: 'formatting',
  addGlobalAttributes: () => [
    {
      types: 'nodes',
      attributes: {
        formatting: {
          parseHTML: (element) =>
            Object.fromEntries(
              FORMATTING_ATTRIBUTES.map((name) => [name, element.getAttribute(name)]),
            ),
          renderHTML: ({ formatting }) => formatting as Record<string, string | null>,
        },
      },
    },
    { types: ['link'], attributes: { 'target-data': {} } },
  ],
});

const BLOCKS = 'p, div, ul, ol, table, h1, h2, h3, h4, h5, h6, hr, blockquote, pre, iframe';

/** A line of text. Many texts have a `div` for each line instead of a `p`. */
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

/** The extensions of the editor: everything that a formatted text may contain. */
export const formattedText: Extensions = [
  Formatting,
  StarterKit.configure({ link: { openOnClick: false }, paragraph: false }),
  Line,
  Division,
  Font,
  Image.configure({ inline: true, allowBase64: true }),
  Subscript,
  Superscript,
  // The library's own view of a table ignores the formatting attributes.
  TableKit.configure({ table: { View: null } }),
  TextAlign.configure({ types: ['heading', 'paragraph'] }),
  TextStyleKit,
  VideoFrame,
];

/**
 * The text as HTML, without empty lines at the end. The other empty lines get a space, because browsers
 * don't show an empty paragraph.
 */
export const markupOf = (editor: Editor): string =>
  editor
    .getHTML()
    .replace(/(<p><\/p>)+$/, '')
    .replace(/(<p\b[^>]*>)(?=<\/p>)/g, '$1&nbsp;');

/**
 * Removes the colours, fonts and margins of text from web pages and word processors. Bold, italic and the
 * like stay. Text copied from this editor keeps everything.
 */
export function cleanPastedMarkup(markup: string): string {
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
