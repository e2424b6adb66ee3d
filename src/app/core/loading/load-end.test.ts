import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LoadEnd } from './load-end';

it('shows rows for what is coming, and asks again only for what has failed', async () => {
  const part = (error?: Error) => ({
    value: signal(undefined),
    isLoading: signal(!error),
    error: signal(error),
    reload: vi.fn(),
  });
  const coming = part();
  const failed = part(new Error());
  const fixture = TestBed.createComponent(LoadEnd);
  const element = fixture.nativeElement as HTMLElement;
  fixture.componentRef.setInput('of', coming);
  await fixture.whenStable();
  expect(element.querySelectorAll('.row').length).toBeGreaterThan(1);

  fixture.componentRef.setInput('of', [coming, failed]);
  await fixture.whenStable();
  element.querySelector<HTMLElement>('ion-button')!.click();
  expect(failed.reload).toHaveBeenCalledOnce();
  expect(coming.reload).not.toHaveBeenCalled();
});
