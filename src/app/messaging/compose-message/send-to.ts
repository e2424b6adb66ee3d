import { IndividualPermissions, MessagePermissions, RecipientType } from '../models';

type Box = 'student' | 'parent';

/** What the section "Send To" starts with. */
export interface SendTo {
  /** The boxes that are offered; undefined hides the whole section. */
  boxes?: Box[];
  /** Ticked, also where the box does not show. */
  student: boolean;
  parent: boolean;
}

const NOBODY: SendTo = { student: false, parent: false };

/** The audience itself stays; who may write to its parents or children too can add them. */
export function sendToOfBroadcast(audience?: RecipientType, may?: MessagePermissions): SendTo {
  if (audience === RecipientType.Students)
    return { boxes: may?.canMessageParents ? ['parent'] : undefined, student: true, parent: false };
  if (audience === RecipientType.Parents)
    return {
      boxes: may?.canMessageStudents ? ['student'] : undefined,
      student: false,
      parent: true,
    };
  return NOBODY;
}

/** For a message to one student or guardian. */
export function sendToOfPerson(role?: string, may?: IndividualPermissions): SendTo {
  if (!may?.status) return NOBODY;
  const isBarred = may.disableParent || may.disableStudent;
  return {
    boxes: isBarred ? [] : ['student', 'parent'],
    student: role === 'student',
    parent: role === 'guardian',
  };
}

/** "employee" stands for everybody else too. */
export function messageToOf({ student, parent }: Record<Box, boolean>) {
  if (student && parent) return 'both';
  return student ? 'student' : parent ? 'parent' : 'employee';
}
