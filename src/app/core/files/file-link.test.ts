/*
 * Checks that a link without a usable name still shows a word to tap.
 */
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { FileLink } from './file-link';

it.each([null, '', ' '])('calls a file with the name %j "file"', (fileName) => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const fixture = TestBed.createComponent(FileLink);
  // The template reads this required input at the first rendering.
  fixture.componentRef.setInput('file', { fileName, url: '/a' });
  fixture.detectChanges();
  expect((fixture.nativeElement as HTMLElement).textContent.trim()).toBe('file');
});
