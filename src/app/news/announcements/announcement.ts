import { Id, Model } from '../../core/models/model';

export class AnnouncementAttachment extends Model {
  declare attachmentUrl: string;
  declare contentType: string;
  declare fileName: string;
}

export class AnnouncementComment extends Model {
  declare id: Id;
  declare authorId: Id;
  declare authorName: string;
  declare content: string;
  declare createdAt: string;
}

export class Announcement extends Model {
  declare id: Id;
  declare title: string;
  /** HTML. */
  declare content?: string | null;
  declare createdAt: string;
  declare attachments?: AnnouncementAttachment[];
  declare comments?: AnnouncementComment[];

  constructor(record?: object) {
    super(record, { attachments: AnnouncementAttachment, comments: AnnouncementComment });
  }
}

/** The app stores this text when a user opens an announcement. Several users may share a phone. */
export const readMark = (masterUserId: Id, id: Id): string => `${masterUserId}r${id}`;

/** The beginning of an announcement, without HTML tags. Entities like "&amp;" stay, so show it as HTML. */
export const strip = (content?: string | number | null): string =>
  String(content ?? '')
    .replace(/<[^>]+>/g, '')
    .slice(0, 145);
