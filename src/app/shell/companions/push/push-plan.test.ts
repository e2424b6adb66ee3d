import { isRecipient, planForArrival, planForTap, PushData, Situation } from './push-plan';

const now: Situation = {
  fromOtherSchool: false,
  forUser: true,
  role: 'employee',
  page: '/tabs/home',
};
const messageTopics = ['message:received', 'chat:received', 'newmessage:received'];

describe('a push that arrives', () => {
  it.each<[string, PushData, Partial<Situation>, object]>([
    ['notifies the open pages of a message', { target: 'message' }, {}, { topics: messageTopics }],
    [
      'ignores a message to another user',
      { target: 'message' },
      { forUser: false },
      { topics: [] },
    ],
    [
      'shows a notification for a message from another school',
      { target: 'message' },
      { fromOtherSchool: true },
      { notify: true },
    ],
    [
      'updates the open map',
      { target: 'transport', route_id: '12' },
      { page: '/track', shownRoute: 12 },
      { topics: ['tracking_details:received'] },
    ],
    [
      'updates the open map, even if the push names no route',
      { target: 'transport' },
      { page: '/track', shownRoute: 12 },
      { topics: ['tracking_details:received'] },
    ],
    [
      'shows a notification for another route than the one on the map',
      { target: 'transport', route_id: '7' },
      { page: '/track', shownRoute: 12 },
      { notify: true },
    ],
    [
      'shows a notification if the map updates itself',
      { target: 'transport' },
      { page: '/track', shownRoute: null },
      { notify: true },
    ],
    [
      'shows a notification for a route if another page is open',
      { target: 'transport', route_id: '12' },
      { shownRoute: 12 },
      { notify: true },
    ],
    ['shows a notification for news', { target: 'show_news' }, {}, { notify: true }],
    ['shows a notification for an unknown target', {}, {}, { notify: true }],
  ])('%s', (_, push, change, plan) => {
    expect(planForArrival(push, { ...now, ...change })).toEqual(plan);
  });
});

describe('a tapped push', () => {
  const tabs = { address: '/tabs' };

  it.each<[string, PushData, Partial<Situation>, object]>([
    ['message', {}, {}, { pages: [tabs], topics: messageTopics }],
    ['message', {}, { forUser: false }, { pages: [tabs], topics: [] }],
    [
      'transport',
      { route_id: 1, vehicle_id: 2, stop_id: 3, direction: 'pickup', tracking_url: 'https://bus' },
      {},
      {
        pages: [
          tabs,
          { address: '/transport' },
          {
            address: '/track',
            state: {
              data: {
                trackParams: {
                  routeId: 1,
                  vehicleId: 2,
                  stopId: 3,
                  direction: 'pickup',
                  url: 'https://bus',
                },
              },
            },
          },
        ],
      },
    ],
    [
      'assignment',
      { assignment_id: 4 },
      {},
      { pages: [tabs, { address: '/assignment-details', state: { assignmentId: 4 } }] },
    ],
    [
      'assignment_answer',
      { assignment_answer_id: '5/6' },
      {},
      { pages: [tabs, { address: '/assignment-response-details/5%2F6' }] },
    ],
    ['online_exam_result', {}, {}, { pages: [tabs, { address: '/online-exam' }] }],
    ['online_exam', { exam_id: 7 }, {}, { pages: [tabs, { address: '/exam-details/7' }] }],
    [
      'show_news',
      { target_value: '8' },
      { text: 'Sports day' },
      {
        pages: [
          {
            address: '/announcements-details',
            state: { news: 'Sports day', newsId: 8 },
          },
        ],
      },
    ],
    ['show_news', { target_value: 8 }, { forUser: false }, {}],
    [
      'gate_pass',
      { target_value: 9 },
      {},
      { pages: [tabs, { address: '/user-details', state: { id: 9, type: 'gatePass' } }] },
    ],
    [
      'visitor_entry',
      { target_value: 9 },
      {},
      { pages: [tabs, { address: '/user-details', state: { id: 9, type: 'userVisit' } }] },
    ],
    ['gate_pass', { target_value: 9 }, { role: 'guardian' }, { pages: [tabs] }],
    ['visitor_entry', { target_value: 9 }, { role: 'student' }, { pages: [tabs] }],
    ['fees', {}, {}, { pages: [tabs] }],
  ])('with the target %s and the data %j opens its pages if %j', (target, push, change, plan) => {
    expect(planForTap({ target, ...push }, { ...now, ...change })).toEqual(plan);
  });
});

it.each([
  { ids: [23], user: '23', ios: false, expected: true },
  { ids: ['1234'], user: 23, ios: true, expected: false },
  { ids: ['[12, 23]'], user: 23, ios: true, expected: true },
  { ids: ['[12, 23]'], user: 23, ios: false, expected: false },
  { ids: [12, 23], user: 23, ios: false, expected: false },
  { ids: '[23, 12]', user: 23, ios: false, expected: true },
  { ids: '[123]', user: 23, ios: true, expected: false },
  { ids: undefined, user: 23, ios: true, expected: false },
])(
  'user $user is the recipient among $ids (iOS: $ios): $expected',
  ({ ids, user, ios, expected }) => {
    expect(isRecipient({ user_ids: ids }, user, ios)).toBe(expected);
  },
);
