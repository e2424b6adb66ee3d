import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTestServer } from '../../../testing/server';
import { NewMessage } from '../message.service';
import { SendOnce } from './send-once';

it('tells a changed message from the one before, which has arrived without an answer', () => {
  TestBed.configureTestingModule({ providers: [provideTestServer()] });
  const server = TestBed.inject(HttpTestingController);
  const threads: object[] = [];
  const list = () =>
    server.expectOne({ method: 'GET' }).flush({ success: true, message_threads: threads });
  const sendOnce = TestBed.runInInjectionContext(() => new SendOnce(false));
  const send = (message: string) => {
    const rest: Omit<NewMessage, 'message'> = {
      subject: 'Trip',
      canReply: true,
      messageTo: 'employee',
      attachments: [],
    };
    const answer = vi.fn();
    sendOnce.send(7, { ...rest, message }).subscribe({ next: answer, error: () => undefined });
    return answer;
  };
  const loseAnswer = () => {
    server.expectOne({ method: 'POST' }).error(new ProgressEvent('error'));
    list();
  };
  list();
  send('At nine');
  threads.push({ id: 1, subject: 'Trip', reply_to: { recipient_id: 7 } });
  loseAnswer();

  send('At ten');
  loseAnswer();
  const answer = send('At ten');
  list();
  expect(answer).not.toHaveBeenCalled();
  server.expectOne({ method: 'POST' }).flush({});
  expect(answer).toHaveBeenCalledOnce();
});
