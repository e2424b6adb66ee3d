import { HttpErrorResponse } from '@angular/common/http';
import { Observable, of, throwError } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Marks } from './marks';

const failure = (status: number) => throwError(() => new HttpErrorResponse({ status }));
const present = { id: 1, isAbsent: false };
const absent = { id: 1, isAbsent: true };

// The teacher marks a student as absent, the save fails, and the teacher takes the mark back. Meanwhile, the
// student has become absent on the server: because of this save, or because of a colleague.
it.each<{ after: string; newest?: Observable<never>; reply: Observable<Reply>; sent: object }>([
  { after: 'a save without a reply', reply: failure(0), sent: present },
  { after: 'an error of the server', reply: failure(500), sent: present },
  { after: 'a refusal', reply: of({ success: false }), sent: absent },
  { after: 'a status of refusal', reply: failure(422), sent: absent },
  { after: 'a save that was never sent', newest: failure(0), reply: of(), sent: absent },
])('$after, sends $sent for a student whose change was undone', ({ newest, reply, sent }) => {
  const marks = new Marks([present], (row) => row);
  const send = vi.fn(() => reply);
  marks.change(absent);
  marks.save(newest ?? of([present]), send).subscribe({ error: () => undefined });
  marks.change(present);
  expect(marks.changed()).toBe(sent === present);

  send.mockReturnValue(of({ success: true }));
  marks.save(of([absent]), send).subscribe();
  expect(send).toHaveBeenLastCalledWith([sent]);
  expect(marks.changed()).toBe(false);
});
