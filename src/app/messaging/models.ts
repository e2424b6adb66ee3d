import { Id, Model } from '../core/models/model';

/** The people that a broadcast goes to. */
export enum RecipientType {
  Parents = 'parents',
  Students = 'students',
  Employees = 'employees',
}

export interface MessageAttachment {
  name: string;
  type?: string;
  url: string;
}

/** A person that the user can write to. */
export class RecipientProfile extends Model {
  declare recipientId: Id;
  declare fullName: string;
  declare role?: string;
  declare profilePhoto?: string;
  declare tagLine?: string;
  // Only students have these fields.
  declare batchCourseName?: string;
  declare batchName?: string;
  declare admissionNo?: string;
  // Only employees have this field.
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

/** A class. The user can write to its students or to their guardians. */
export class BatchList extends Model {
  declare id: Id;
  declare fullName: string;
  declare totalStudents: number;
  declare totalParents: number;
}

/** A search result, or a quick contact. */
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

/** The quick contacts in groups. For some users, the server sends a single list instead. */
export class GroupedRecipients extends Model {
  declare frequent?: RecipientList[] | null;
  declare students?: RecipientList[] | null;
  declare teachers?: RecipientList[] | null;

  constructor(record?: object) {
    super(record, { frequent: RecipientList, students: RecipientList, teachers: RecipientList });
  }
}

/** Tells whether a message to a student can also go to their guardians, and the other way round. */
export class IndividualPermissions extends Model {
  declare status?: boolean;
  declare disableParent?: boolean;
  declare disableStudent?: boolean;
}

/** A person who has responded to a broadcast or received it. */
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

/** A guardian who has responded to a broadcast. The server sends them in a list, so `Model` keeps the field names. */
export interface GuardianProfile {
  guardian_name?: string;
  profile_photo?: string;
}

/** The other person in a conversation. */
export interface Counterpart {
  isDeleted?: boolean;
  recipientId?: Id;
  role?: string;
  username?: string;
  /** Missing for some deleted accounts. */
  profile?: ThreadReply['profile'];
}

/** A conversation or a broadcast in a list. */
export class ThreadMessages extends Model {
  declare id: Id;
  declare subject?: string;
  declare unreadCount?: number;
  declare lastMessageTime?: string;
  declare replyTo?: Counterpart | null;
  /** True for a conversation between the sender and one recipient of a broadcast. */
  declare isGroup?: boolean;
  /** If `isGroup` is true, the recipient of the broadcast. */
  declare recipientId?: Id;

  // Only broadcasts have these fields.
  declare recipientCount?: number;
  declare primaryMessage?: { body?: string | null; attachments?: MessageAttachment[] | null };
  declare responses?: ThreadReply[] | null;
  declare responseCount?: number | null;

  constructor(record?: object) {
    super(record, { responses: ThreadReply });
  }
}
