import { TestBed } from '@angular/core/testing';
import { CodeBoxes } from './code-boxes';

it('keeps no digit of a code that is refused at once', async () => {
  const fixture = TestBed.createComponent(CodeBoxes);
  const boxes = () => [...(fixture.nativeElement as Element).querySelectorAll('input')];
  await vi.waitFor(() => expect(boxes()).toHaveLength(4));
  fixture.componentInstance.complete.subscribe(() => fixture.componentInstance.clear());
  boxes().forEach((box, index) => {
    box.value = String(index);
    box.dispatchEvent(new InputEvent('input', { data: box.value }));
  });
  expect(boxes().map(({ value }) => value)).toEqual(['', '', '', '']);
});
