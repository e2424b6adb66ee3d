import { Id, Model } from '../../core/models/model';

/** Something that happened at the school and concerns the user. */
export class NotificationItem extends Model {
  declare initiator: string;
  /** HTML without links, because a tap on the row opens the notification's page. */
  declare content: string;
  declare createdAt: string;
  declare payload?: { target?: string; targetValue?: Id; linkText?: string };

  constructor(record?: object) {
    super(record);
    this.content = withoutLinks(this.content);
  }
}

function withoutLinks(markup: string | null | undefined): string {
  const { body } = new DOMParser().parseFromString(markup ?? '', 'text/html');
  for (const link of body.querySelectorAll('a, area')) link.replaceWith(...link.childNodes);
  return body.innerHTML;
}

interface Destination {
  route: string;
  state?: object;
}

/** The page that a tap on the notification opens. Many notifications have none. */
export function destinationOf({ payload }: NotificationItem): Destination | undefined {
  switch (payload?.target) {
    case 'view_calendar':
      return { route: '/events', state: { route: true } };
    case 'view_fees':
      return { route: '/fees' };
    case 'employee_leave':
      // Other link texts are about the employee's own leave. Only approvers may open the leave requests.
      return payload.linkText === 'approve_leave' ? { route: '/leave-requests' } : undefined;
    case 'show_news':
      if (!payload.targetValue) return { route: '/announcements' };
      return {
        route: '/announcements-details',
        state: { news: '', newsId: payload.targetValue },
      };
    case 'show_gallery_album':
      return { route: '/gallery' };
    default:
      return undefined;
  }
}
