import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { NewMessage } from '../message.service';
import { SendOnce } from './send-once';

it('sends a changed message, although the first one has arrived and only its reply was lost', () => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const server = TestBed.inject(HttpTestingController);
  const threads: object[] = [];
  const replyWithList = () =>
    server.expectOne({ method: 'GET' }).flush({ success: true, message_threads: threads });
  const sendOnce = TestBed.runInInjectionContext(() => new SendOnce(false));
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
  const loseReply = () => {
    server.expectOne({ method: 'POST' }).error(new ProgressEvent('error'));
    replyWithList();
  };
  replyWithList();
  send('At nine');
  threads.push({ id: 1, subject: 'Trip', reply_to: { recipient_id: 7 } });
  loseReply();

  send('At ten');
  loseReply();
  const onReply = send('At ten');
  replyWithList();
  expect(onReply).not.toHaveBeenCalled();
  server.expectOne({ method: 'POST' }).flush({});
  expect(onReply).toHaveBeenCalledOnce();
});
