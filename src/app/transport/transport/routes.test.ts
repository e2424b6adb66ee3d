/*
 * Checks how a transport reply becomes cards: which routes appear, under which titles, and with
 * which ids for tracking.
 */
import { routeCards, TransportReply } from './routes';

const route = { id: 12, vehicle_id: 40, vehicle_stop_id: 9 };
const pickup_route_details = { ...route, name: 'Harbour', pickup_time: '07:25 AM' };
const drop_route_details = { ...route, id: 13, name: 'Old Town' };
const both = { id: 5, pickup_route_details, drop_route_details };
const other = { ...route, id: '7', title: 'Line 7', direction: 'home', url: 'https://bus/7' };

const titles = (reply: TransportReply) =>
  routeCards(reply).map(({ titleKey, title }) => titleKey ?? title);

// The last two rows differ only in `tracking_details`: with `success: false`, the routes count
// only if that list is present, even when it is empty.
it.each<[reply: TransportReply, titles: string[]]>([
  [{ success: true, transport_details: [both] }, ['transport.pickup', 'transport.drop']],
  [{ success: true, transport_details: [{ id: 5, drop_route_details }] }, ['transport.drop']],
  [{ success: true, tracking_details: [other] }, ['Line 7']],
  [{ success: true, transport_details: null, tracking_details: null }, []],
  [{ success: false, transport_details: [both] }, []],
  [
    { success: false, transport_details: [both], tracking_details: [] },
    ['transport.pickup', 'transport.drop'],
  ],
])('reads %j as the routes %j', (reply, expected) => {
  expect(titles(reply)).toEqual(expected);
});

// All four cards share the `transportId` 5 of the transport. The id '7' of a tracking entry
// becomes its `routeId` and stays a string.
it('follows the vehicle with the ids from the server', () => {
  const cards = routeCards({
    success: true,
    transport_details: [both],
    tracking_details: [other, { ...other, url: '' }],
  });
  // `toEqual` treats an undefined property like a missing one. The last card shows that an empty
  // `url` must not be kept.
  const vehicle = { transportId: 5, vehicleId: 40, stopId: 9, url: undefined };
  expect(cards.map(({ trackParams }) => trackParams)).toEqual([
    { ...vehicle, routeId: 12, direction: 'pickup' },
    { ...vehicle, routeId: 13, direction: 'drop' },
    { ...vehicle, routeId: '7', direction: 'home', url: 'https://bus/7' },
    { ...vehicle, routeId: '7', direction: 'home' },
  ]);
});
