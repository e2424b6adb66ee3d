import { IndividualPermissions, MessagePermissions, RecipientType } from '../models';

type Box = 'student' | 'parent';

/** The initial state of the section "Send To". */
export interface SendTo {
  /** The visible checkboxes. If undefined, the whole section is hidden. */
  boxes?: Box[];
  // The ticked checkboxes, including hidden ones.
  student: boolean;
  parent: boolean;
}

const NOBODY: SendTo = { student: false, parent: false };

/**
 * The audience that the user has chosen is always ticked and has no checkbox. The checkbox for the other audience
 * (the guardians of the students, or the students of the guardians) shows if the user may write to them.
 */
export function sendToOfBroadcast(
  audience?: RecipientType,
  permissions?: MessagePermissions,
): SendTo {
  if (audience === RecipientType.Students)
    return {
      boxes: permissions?.canMessageParents ? ['parent'] : undefined,
      student: true,
      parent: false,
    };
  if (audience === RecipientType.Parents)
    return {
      boxes: permissions?.canMessageStudents ? ['student'] : undefined,
      student: false,
      parent: true,
    };
  return NOBODY;
}

/** For a message to one student or guardian. */
export function sendToOfPerson(role?: string, permissions?: IndividualPermissions): SendTo {
  if (!permissions?.status) return NOBODY;
  const isChoiceDisabled = permissions.disableParent || permissions.disableStudent;
  return {
    boxes: isChoiceDisabled ? undefined : ['student', 'parent'],
    student: role === 'student',
    parent: role === 'guardian',
  };
}

/** If neither is ticked, the server expects "employee", whoever the recipient is. */
export function messageToOf({ student, parent }: Record<Box, boolean>) {
  if (student && parent) return 'both';
  return student ? 'student' : parent ? 'parent' : 'employee';
}
