import { IndividualPermissions, MessagePermissions, RecipientType } from '../models';
import { messageToOf, sendToOfBroadcast, sendToOfPerson } from './send-to';

const { Students, Parents, Employees } = RecipientType;

it.each([
  [Students, { can_message_parents: true }, 'parent', 'student'],
  [Students, { can_message_students: true }, undefined, 'student'],
  [Parents, { can_message_students: true }, 'student', 'parent'],
  [Parents, {}, undefined, 'parent'],
  [Employees, { can_message_students: true, can_message_parents: true }, undefined, 'employee'],
])(
  'a broadcast to %s with the permissions %o offers the checkboxes "%s" and goes to "%s"',
  (audience, permissions, boxes, messageTo) => {
    const sendTo = sendToOfBroadcast(audience, new MessagePermissions(permissions));
    expect([sendTo.boxes?.join(), messageToOf(sendTo)]).toEqual([boxes, messageTo]);
  },
);

it.each([
  ['student', { status: true }, 'student,parent', 'student'],
  ['guardian', { status: true }, 'student,parent', 'parent'],
  ['student', { status: true, disable_parent: true }, undefined, 'student'],
  ['student', { status: false }, undefined, 'employee'],
  ['student', undefined, undefined, 'employee'],
])(
  'a message to a %s with the permissions %o offers the checkboxes "%s" and goes to "%s"',
  (role, permissions, boxes, messageTo) => {
    const sendTo = sendToOfPerson(role, permissions && new IndividualPermissions(permissions));
    expect([sendTo.boxes?.join(), messageToOf(sendTo)]).toEqual([boxes, messageTo]);
  },
);

it('sends a message to both if both checkboxes are ticked', () => {
  expect(messageToOf({ student: true, parent: true })).toBe('both');
});
