import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { NewMessage } from '../message.service';
import { SendOnce } from './send-once';

it.each([
  { arrived: 'At nine', next: 'At nine' },
  { arrived: 'At nine', next: 'At ten' },
  { arrived: 'At ten', next: 'At nine' },
  { arrived: 'At ten', next: 'At ten' },
])(
  'after "At nine" and "At ten" have failed, but "$arrived" has arrived, sends "$next" only if needed',
  ({ arrived, next }) => {
    TestBed.configureTestingModule({ providers: [provideTestServer()] });
    const server = TestBed.inject(HttpTestingController);
    const threads: object[] = [{ id: 1, subject: 'Trip', reply_to: { recipient_id: 7 } }];
    const replyWithList = () =>
      server.expectOne({ method: 'GET' }).flush({ success: true, message_threads: threads });
    const sendOnce = TestBed.runInInjectionContext(() => new SendOnce(false));
    replyWithList();
    const send = (message: string) => {
      const rest: Omit<NewMessage, 'message'> = {
        subject: 'Trip',
        canReply: true,
        messageTo: 'employee',
        attachments: [],
      };
      const onReply = vi.fn();
      sendOnce.send(7, { ...rest, message }).subscribe({ next: onReply, error: () => undefined });
      return onReply;
    };
    for (const message of ['At nine', 'At ten']) {
      send(message);
      if (message === arrived)
        threads.unshift({ id: 2, subject: 'Trip', reply_to: { recipient_id: 7 } });
      server.expectOne({ method: 'POST' }).error(new ProgressEvent('error'));
      replyWithList();
    }

    const onReply = send(next);
    replyWithList();
    if (next !== arrived) server.expectOne({ method: 'POST' }).flush({});
    server.verify();
    expect(onReply).toHaveBeenCalledOnce();
  },
);
