import { TestBed } from '@angular/core/testing';
import { WebFrame } from './web-frame';

it('lets the user reload a slow page, but keeps the frame, which may still load', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const fixture = TestBed.createComponent(WebFrame);
  fixture.componentRef.setInput('src', 'https://buses.example/2');
  fixture.componentRef.setInput('name', 'Map');
  fixture.detectChanges();
  const element = fixture.nativeElement as HTMLElement;
  const frame = element.querySelector('iframe')!;
  const retryButton = () => element.querySelector('ion-button');
  const wait = (time: number) => {
    vi.advanceTimersByTime(time);
    fixture.detectChanges();
  };
  wait(19_999);
  expect(retryButton()).toBeNull();
  wait(1);
  const setSrc = vi.spyOn(frame, 'src', 'set');
  retryButton()!.click();
  wait(19_999);
  expect(retryButton()).toBeNull();
  expect(setSrc).toHaveBeenCalledExactlyOnceWith('https://buses.example/2');
  wait(1);
  expect(retryButton()).not.toBeNull();
  frame.dispatchEvent(new Event('load'));
  wait(0);
  expect([retryButton(), element.querySelector('iframe')]).toEqual([null, frame]);
  vi.useRealTimers();
});
