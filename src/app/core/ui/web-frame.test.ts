import { TestBed } from '@angular/core/testing';
import { WebFrame } from './web-frame';

it('lets the user try again what has not come, and takes nothing away that may still come', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const fixture = TestBed.createComponent(WebFrame);
  fixture.componentRef.setInput('src', 'https://buses.example/2');
  fixture.componentRef.setInput('name', 'Map');
  fixture.detectChanges();
  const element = fixture.nativeElement as HTMLElement;
  const frame = element.querySelector('iframe')!;
  const again = () => element.querySelector('ion-button');
  const wait = (time: number) => {
    vi.advanceTimersByTime(time);
    fixture.detectChanges();
  };
  wait(19_999);
  expect(again()).toBeNull();
  wait(1);
  const asked = vi.spyOn(frame, 'src', 'set');
  again()!.click();
  wait(19_999);
  expect(again()).toBeNull();
  expect(asked).toHaveBeenCalledExactlyOnceWith('https://buses.example/2');
  wait(1);
  expect(again()).not.toBeNull();
  frame.dispatchEvent(new Event('load'));
  wait(0);
  expect([again(), element.querySelector('iframe')]).toEqual([null, frame]);
  vi.useRealTimers();
});
