import type { Topic } from '../../../core/bus/topic-bus';
import { Id, sameId } from '../../../core/models/model';

/** The data of a push from the school's server. */
export interface PushData {
  target?: string;
  school_id?: Id;
  /** A list, or its JSON text: "[11]". */
  user_ids?: Id[] | string;
  /** The id of the news, the gate pass or the visit. */
  target_value?: Id;
  assignment_id?: Id;
  assignment_answer_id?: Id;
  exam_id?: Id;
  route_id?: Id;
  vehicle_id?: Id;
  stop_id?: Id;
  direction?: string;
  tracking_url?: string;
}

/** The state of the app when a push arrives or is tapped. */
export interface Situation {
  /** The push is from another school than the current one. */
  fromOtherSchool: boolean;
  /** The signed-in user is the recipient of the push. */
  forUser: boolean;
  role?: string;
  /** The address of the visible page. */
  page: string;
  /** The bus route on the track page. Null if the map updates itself, so that it needs no pushes. */
  shownRoute?: Id | null;
  /** The text of the tapped notification, if the app has shown the notification itself. */
  text?: string;
}

export interface PushPlan {
  /** Show the push as a notification of the phone. */
  notify?: true;
  topics?: Topic[];
  /** Pages to open one after the other. "/tabs" replaces all open pages. */
  pages?: { address: string; state?: object }[];
}

const MESSAGE_TOPICS: Topic[] = ['message:received', 'chat:received', 'newmessage:received'];

/** What to do when a push arrives while the app is open. */
export function planForArrival(push: PushData, now: Situation): PushPlan {
  if (now.fromOtherSchool) return { notify: true };
  if (push.target === 'message') return { topics: now.forUser ? MESSAGE_TOPICS : [] };
  if (push.target === 'transport' && now.page === '/track' && isForRoute(push, now.shownRoute))
    return { topics: ['tracking_details:received'] };
  return { notify: true };
}

/** A push without a route counts for every route. */
const isForRoute = ({ route_id }: PushData, route?: Id | null) =>
  route !== null && (!route_id || sameId(route_id, route));

/** What to do when the user taps a push. The app has already switched to the school of the push. */
export function planForTap(push: PushData, now: Situation): PushPlan {
  const aboveTabs = (...pages: PushPlan['pages'] & object): PushPlan => ({
    pages: [{ address: '/tabs' }, ...pages],
  });
  switch (push.target) {
    case 'message':
      return { ...aboveTabs(), topics: now.forUser ? MESSAGE_TOPICS : [] };
    case 'transport':
      return aboveTabs({ address: '/transport' }, { address: '/track', state: trackState(push) });
    case 'assignment':
      return aboveTabs({
        address: '/assignment-details',
        state: { assignmentId: push.assignment_id },
      });
    case 'assignment_answer':
      return aboveTabs({
        address: pageOf('assignment-response-details', push.assignment_answer_id),
      });
    case 'online_exam_result':
      return aboveTabs({ address: '/online-exam' });
    case 'online_exam':
      return aboveTabs({ address: pageOf('exam-details', push.exam_id) });
    case 'show_news': {
      if (!now.forUser) return {};
      const state = { news: now.text ?? '', newsId: parseInt(String(push.target_value)) };
      return { pages: [{ address: '/announcements-details', state }] };
    }
    case 'gate_pass':
    case 'visitor_entry': {
      // Only employees can open the record.
      if (now.role === 'student' || now.role === 'guardian') return aboveTabs();
      const type = push.target === 'gate_pass' ? 'gatePass' : 'userVisit';
      return aboveTabs({ address: '/user-details', state: { id: push.target_value, type } });
    }
    default:
      return aboveTabs();
  }
}

/** True if the user is the first recipient. `userId` is the id of the account, not of a guardian's child. */
export function isRecipient(push: PushData, userId: Id | undefined, ios: boolean): boolean {
  const { user_ids } = push;
  const recipient = (typeof user_ids === 'string' ? user_ids.match(/\d+/g) : user_ids)?.[0];
  if (recipient === undefined || userId === undefined) return false;
  // On iOS, the first entry can be a text with several ids: "[12, 23]".
  const ids = ios ? String(recipient).match(/\d+/g) : [String(recipient)];
  return !!ids?.includes(String(userId));
}

const pageOf = (page: string, id: Id | undefined) => `/${page}/${encodeURIComponent(String(id))}`;

const trackState = (push: PushData) => ({
  data: {
    trackParams: {
      routeId: push.route_id,
      vehicleId: push.vehicle_id,
      stopId: push.stop_id,
      direction: push.direction,
      url: push.tracking_url,
    },
  },
});
