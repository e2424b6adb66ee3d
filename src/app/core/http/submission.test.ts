/*
 * Checks that a `Submission` runs a single request at a time and that this request outlives its
 * page. Subjects play the requests: `observed` tells whether one was started and is still
 * subscribed.
 */
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { Submission } from './submission';

describe('Submission', () => {
  const create = () => {
    // A child injector plays the page, because destroying it triggers the `DestroyRef` of the
    // submission. `CommonService` can be empty as long as no loader text is passed.
    const page = createEnvironmentInjector(
      [{ provide: CommonService, useValue: {} }],
      TestBed.inject(EnvironmentInjector),
    );
    return { page, submission: page.runInContext(() => new Submission()) };
  };

  it('sends one request at a time', () => {
    const { submission } = create();
    const [first, second] = [new Subject(), new Subject()];
    submission.send(first).subscribe();
    submission.send(second).subscribe();
    expect([first.observed, second.observed, submission.sending()]).toEqual([true, false, true]);
    // Only the end of the request runs `finalize`, which clears `sending`.
    first.complete();
    submission.send(second).subscribe();
    expect(second.observed).toBe(true);
  });

  it('cancels nothing when the page goes, but says no more', () => {
    const { page, submission } = create();
    const request = new Subject();
    const hear = vi.fn();
    submission.send(request).subscribe(hear);
    page.destroy();
    expect(request.observed).toBe(true);
    request.next('reply');
    expect(hear).not.toHaveBeenCalled();
  });
});
