import { Id, Model } from '../core/models/model';

/** Whom a broadcast goes to. */
export enum RecipientType {
  Parents = 'parents',
  Students = 'students',
  Employees = 'employees',
}

/** A file of a message; as a member of a list, it keeps the server's names. */
export interface MessageAttachment {
  name: string;
  type?: string;
  url: string;
}

/** Somebody who can be messaged. */
export class RecipientProfile extends Model {
  declare recipientId: Id;
  declare fullName: string;
  declare role?: string;
  declare profilePhoto?: string;
  declare tagLine?: string;
  /** Of students only. */
  declare batchCourseName?: string;
  declare batchName?: string;
  declare admissionNo?: string;
  /** Of employees only. */
  declare employeeNumber?: string;
}

export class EmployeeList extends RecipientProfile {
  declare id: Id;
}

export class DepartmentList extends Model {
  declare id: Id;
  declare name: string;
  declare totalEmployees: number;
}

/** A class, as a group of students or of their parents. */
export class BatchList extends Model {
  declare id: Id;
  declare fullName: string;
  declare totalStudents: number;
  declare totalParents: number;
}

/** One hit of a search, or one quick contact. */
export class RecipientList extends Model {
  declare profile: RecipientProfile;
  declare role?: string;
}

export class MessagePermissions extends Model {
  declare showFrequent?: boolean;
  declare canMessageStudents?: boolean;
  declare canMessageParents?: boolean;
  declare canMessageEmployees?: boolean;
}

/** Contacts that come in groups, as students have them. */
export class GroupedRecipients extends Model {
  declare frequent?: RecipientList[] | null;
  declare students?: RecipientList[] | null;
  declare teachers?: RecipientList[] | null;

  constructor(record?: object) {
    super(record, { frequent: RecipientList, students: RecipientList, teachers: RecipientList });
  }
}

/** Whether somebody can be messaged together with his guardians or wards. */
export class IndividualPermissions extends Model {
  declare status?: boolean;
  declare disableParent?: boolean;
  declare disableStudent?: boolean;
}

/** Who has answered a broadcast, or received it. */
export class ThreadReply extends Model {
  declare recipientId: Id;
  declare role?: string;
  declare username?: string;
  declare profile?: CounterpartProfile | GuardianProfile[] | null;
  declare isDeleted?: boolean;
  declare unreadCount?: number;
  declare lastMessage?: { body?: string | null; messageTime?: string } | null;
}

export interface CounterpartProfile {
  fullName?: string;
  guardianName?: string;
  profilePhoto?: string;
  role?: string;
  batchName?: string;
}

/** Guardians who answer a broadcast come as a list, whose members keep the server's names. */
export interface GuardianProfile {
  guardian_name?: string;
  profile_photo?: string;
}

/** The other side of a conversation. */
export interface Counterpart {
  isDeleted?: boolean;
  recipientId?: Id;
  role?: string;
  username?: string;
  /** Missing for some deleted accounts. */
  profile?: ThreadReply['profile'];
}

/** A conversation or a broadcast, as the lists show it. */
export class ThreadMessages extends Model {
  declare id: Id;
  declare subject?: string;
  declare unreadCount?: number;
  declare lastMessageTime?: string;
  declare replyTo?: Counterpart | null;
  /** What one recipient of a broadcast and its sender write to each other. */
  declare isGroup?: boolean;
  /** That recipient. */
  declare recipientId?: Id;

  // Of broadcasts
  declare recipientCount?: number;
  declare primaryMessage?: { body?: string | null; attachments?: MessageAttachment[] | null };
  declare responses?: ThreadReply[] | null;
  declare responseCount?: number | null;

  constructor(record?: object) {
    super(record, { responses: ThreadReply });
  }
}
