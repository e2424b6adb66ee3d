import { HttpErrorResponse } from '@angular/common/http';
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { Failures } from './failures.service';
import { Submission } from './submission';

describe('Submission', () => {
  const show = vi.fn();
  const closeToast = vi.fn();
  const create = () => {
    const page = createEnvironmentInjector(
      [
        { provide: CommonService, useValue: { closeToast } },
        { provide: Failures, useValue: { show } },
      ],
      TestBed.inject(EnvironmentInjector),
    );
    return { page, submission: page.runInContext(() => new Submission()) };
  };

  it('sends one request at a time, and the next as soon as the reply arrives', () => {
    const { submission } = create();
    const [first, second, third] = [new Subject(), new Subject(), new Subject()];
    submission.send(first).subscribe(() => submission.send(third).subscribe());
    submission.send(second).subscribe();
    expect([first.observed, second.observed, submission.sending()]).toEqual([true, false, true]);
    expect(closeToast).toHaveBeenCalledOnce();
    first.next('reply');
    expect(third.observed).toBe(true);
  });

  it('finishes a request after the page is closed, and still shows its failure', () => {
    const { page, submission } = create();
    const request = new Subject();
    const onReply = vi.fn();
    submission.send(request, { toast: 'a.b' }).subscribe(onReply);
    page.destroy();
    expect(request.observed).toBe(true);
    request.next('reply');
    expect(onReply).not.toHaveBeenCalled();
    request.error(new HttpErrorResponse({ status: 0 }));
    expect(show.mock.lastCall?.[1]).toEqual({ forbidden: 'stay', toast: 'a.b' });
    expect(submission.sending()).toBe(false);
  });
});
