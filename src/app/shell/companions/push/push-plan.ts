import type { Topic } from '../../../core/bus/topic-bus';
import { Id, sameId } from '../../../core/models/model';

/** What the school server sends along with a push. */
export interface PushData {
  target?: string;
  school_id?: Id;
  /** A list, or its text: "[11]". */
  user_ids?: Id[] | string;
  /** The piece of news, gate pass or visit. */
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

/** What the answer to a push depends on, besides the push. */
export interface Situation {
  /** It comes from another school than the one in use. */
  fromOtherSchool: boolean;
  /** It names the signed-in user as its recipient. */
  forUser: boolean;
  role?: string;
  /** Address of the page on the screen. */
  page: string;
  /** The bus route on the track page; null where its map takes no news. */
  shownRoute?: Id | null;
  /** Text of the notification that was tapped, if the app itself had shown it. */
  text?: string;
}

export interface PushPlan {
  /** Show it as a notification of the phone. */
  notify?: true;
  topics?: Topic[];
  /** Pages to open one above the other. "/tabs" takes the place of all that is open. */
  pages?: { address: string; state?: object }[];
}

const MESSAGE_TOPICS: Topic[] = ['message:received', 'chat:received', 'newmessage:received'];

/** For a push that arrives while the app is in use. */
export function planForArrival(push: PushData, now: Situation): PushPlan {
  if (now.fromOtherSchool) return { notify: true };
  if (push.target === 'message') return { topics: now.forUser ? MESSAGE_TOPICS : [] };
  if (push.target === 'transport' && now.page === '/track' && isOfRoute(push, now.shownRoute))
    return { topics: ['tracking_details:received'] };
  return { notify: true };
}

/** A push that names no route is taken for one of the route in question. */
const isOfRoute = ({ route_id }: PushData, route?: Id | null) =>
  route !== null && (!route_id || sameId(route_id, route));

/** For a push that the user tapped; its school is the one in use by now. */
export function planForTap(push: PushData, now: Situation): PushPlan {
  const above = (...pages: PushPlan['pages'] & object): PushPlan => ({
    pages: [{ address: '/tabs' }, ...pages],
  });
  switch (push.target) {
    case 'message':
      return { ...above(), topics: now.forUser ? MESSAGE_TOPICS : [] };
    case 'transport':
      return above({ address: '/transport' }, { address: '/track', state: trackState(push) });
    case 'assignment':
      return above({
        address: '/assignment-details',
        state: { assignmentId: push.assignment_id },
      });
    case 'assignment_answer':
      return above({ address: pageOf('assignment-response-details', push.assignment_answer_id) });
    case 'online_exam_result':
      return above({ address: '/online-exam' });
    case 'online_exam':
      return above({ address: pageOf('exam-details', push.exam_id) });
    case 'show_news': {
      if (!now.forUser) return {};
      const state = { news: now.text ?? '', newsId: parseInt(String(push.target_value)) };
      return { pages: [{ address: '/announcements-details', state }] };
    }
    case 'gate_pass':
    case 'visitor_entry': {
      // Families find it at home.
      if (now.role === 'student' || now.role === 'guardian') return above();
      const type = push.target === 'gate_pass' ? 'gatePass' : 'userVisit';
      return above({ address: '/user-details', state: { id: push.target_value, type } });
    }
    default:
      return above();
  }
}

/** Whether the login's own user id is the push's first recipient. */
export function isRecipient(push: PushData, userId: Id | undefined, ios: boolean): boolean {
  const { user_ids } = push;
  const recipient = (typeof user_ids === 'string' ? user_ids.match(/\d+/g) : user_ids)?.[0];
  if (recipient === undefined || userId === undefined) return false;
  // On iOS the first one may be a text that holds several.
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
