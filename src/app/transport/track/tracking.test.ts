/*
 * Checks that only the status 'trackable' with an absolute web address gives a live map, and that
 * a status beside `body` wins over the one inside it.
 */
import { liveMap, TrackingReply, trackingStatus } from './tracking';

const open = { status: 'trackable', url: 'https://bus.example/7' };

it.each<[reply: TrackingReply, map: string | undefined]>([
  [open, open.url],
  [{ body: open }, open.url],
  [{ body: open, status: 'not_trackable' }, undefined],
  [{ status: 'parked', url: open.url }, undefined],
  [{ status: 'trackable' }, undefined],
  [{ status: 'trackable', url: '/bus/7' }, undefined],
  [{ status: 'trackable', url: 'javascript:alert(7)' }, undefined],
])('the live map of %j is %s', (reply, map) => {
  expect(liveMap(trackingStatus(reply))).toBe(map);
});
