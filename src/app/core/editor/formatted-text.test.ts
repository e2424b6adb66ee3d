import { Editor } from '@tiptap/core';
import { cleanPastedMarkup, formattedText, markupOf } from './formatted-text';

const edit = (content: string) =>
  new Editor({ element: document.createElement('div'), extensions: formattedText, content });

it.each([
  '<div style="text-align: center;">Lines in <font color="red">old</font> texts</div><center>b</center>',
  '<div class="note"><p dir="rtl">نص</p><ol start="3" type="a"><li style="color: red;"><div>c</div></li></ol></div>',
  '<p style="margin-left: 40px;"><span style="color: red; font-size: 20px;">Big</span> H<sub>2</sub>O</p>',
  '<p><img style="float: right;" src="/map.png"> beside <img src="data:image/png;base64,AA=="></p>',
  '<h4 align="center">Plan</h4><blockquote><p>quoted</p></blockquote><hr>',
])('keeps %s unchanged', (markup) => expect(markupOf(edit(markup))).toBe(markup));

it('keeps the attributes of tables and linked images', () => {
  const markup =
    '<table style="width: 100%" border="1"><tr><td bgcolor="yellow" colspan="2">a</td></tr></table>' +
    '<a href="/5551234" target-data="call"><img src="/phone.png" width="40"></a>';
  const page = document.createElement('div');
  page.innerHTML = markupOf(edit(markup));
  expect(page.querySelector('table[border="1"]')?.getAttribute('style')).toBe('width: 100%;');
  expect(page.querySelector('td[bgcolor=yellow]')?.getAttribute('colspan')).toBe('2');
  expect(page.querySelector('a[target-data=call] > img[width="40"]')).toBeTruthy();
});

it.each([
  ['//videos.example/embed/1', 'https://videos.example/embed/1?wmode=opaque'],
  ['http://www.videos.example/1?a=b', 'https://www.videos.example/1?a=b&wmode=opaque'],
  ['https://videos.example.evil.example/1', undefined],
  ['/tabs/home', undefined],
])('gives a video from %s the address %s', (address, kept) => {
  const page = document.createElement('div');
  page.innerHTML = markupOf(edit(`<iframe src="${address}" width="300"></iframe>`));
  expect(page.querySelector('iframe[width="300"]')?.getAttribute('src')).toBe(kept);
});

it('returns nothing for an empty text, and removes empty lines only at the end', () => {
  expect(markupOf(edit('<p></p>'))).toBe('');
  expect(markupOf(edit('<table><tr><td></td></tr></table>'))).toContain('<td>');
  expect(markupOf(edit('<p>a</p><p></p><p>b</p><p></p>'))).toBe('<p>a</p><p>&nbsp;</p><p>b</p>');
});

it('removes colours, fonts and scripts from pasted text', () => {
  const pasted =
    '<p class="x" style="color: black; margin: 0"><b style="font-weight: normal">plain</b> ' +
    '<span style="font-weight: 700; font-family: Foo">bold</span></p>' +
    '<a href="javascript:steal()" onclick="steal()">link</a>';
  expect(markupOf(edit(cleanPastedMarkup(pasted)))).toBe(
    '<p>plain <span><strong>bold</strong></span></p><p>link</p>',
  );
});
