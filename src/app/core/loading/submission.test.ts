import { HttpErrorResponse } from '@angular/common/http';
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import { CommonService } from '../feedback/common.service';
import { Refusal } from '../http/reply';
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

  const reply = of({ success: true });
  const refusal = throwError(() => new Refusal({ success: false }));
  const failure = (status: number) => throwError(() => new HttpErrorResponse({ status }));
  it.each([
    { after: 'a lost reply', replies: [failure(0)], unconfirmed: true },
    { after: 'an error of the server', replies: [failure(502)], unconfirmed: true },
    {
      after: 'a page of the network in place of the reply',
      replies: [failure(200)],
      unconfirmed: true,
    },
    { after: 'a refusal', replies: [refusal], unconfirmed: false },
    { after: 'a status of refusal', replies: [failure(422)], unconfirmed: false },
    { after: 'a lost reply and a refusal', replies: [failure(0), refusal], unconfirmed: true },
    { after: 'a lost reply and a success', replies: [failure(0), reply], unconfirmed: false },
  ])('knows after $after whether the server may have other values', ({ replies, unconfirmed }) => {
    const { submission } = create();
    for (const next of replies) submission.send(next).subscribe();
    expect(submission.unconfirmed()).toBe(unconfirmed);
  });
});
