import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LoadEnd } from './load-end';

it('shows grey rows while a part loads, and retries only the failed part', async () => {
  const part = (error?: Error) => ({
    value: signal(undefined),
    isLoading: signal(!error),
    error: signal(error),
    reload: vi.fn(),
  });
  const loading = part();
  const failed = part(new Error());
  const fixture = TestBed.createComponent(LoadEnd);
  const element = fixture.nativeElement as HTMLElement;
  fixture.componentRef.setInput('of', loading);
  await fixture.whenStable();
  expect(element.querySelectorAll('.row').length).toBeGreaterThan(1);

  fixture.componentRef.setInput('of', [loading, failed]);
  await fixture.whenStable();
  element.querySelector<HTMLElement>('ion-button')!.click();
  expect(failed.reload).toHaveBeenCalledOnce();
  expect(loading.reload).not.toHaveBeenCalled();
});
