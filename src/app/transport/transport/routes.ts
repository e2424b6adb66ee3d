import type { Id } from '../../core/models/model';
import type { ValueRow } from '../../core/ui/value-rows';
import type { TrackParams } from '../track/tracking';

interface Vehicle {
  id: Id;
  vehicle_id: Id;
  vehicle_stop_id: Id;
  /** Where it can be followed, when the server knows that already. */
  url?: string;
  direction?: string;
}

/** A route that takes the user himself. */
export interface RouteDetails extends Vehicle {
  name?: string;
  vehicle_no?: string;
  pickup_time?: string;
  drop_time?: string;
}

/** Another route that the user may follow. */
export interface TrackingDetails extends Vehicle {
  title: string;
  reg_number?: string;
  route_code?: string;
}

export interface TransportDetails {
  id: Id;
  pickup_route_details?: RouteDetails | null;
  drop_route_details?: RouteDetails | null;
}

export interface TransportReply {
  success?: boolean;
  transport_details?: TransportDetails[] | null;
  tracking_details?: TrackingDetails[] | null;
}

/** A route as its card shows it. */
export interface RouteCard {
  /** Key of the user's own route's title; the others bring one. */
  titleKey?: string;
  title?: string;
  rows: ValueRow[];
  trackParams: TrackParams;
}

export function routeCards(reply: TransportReply): RouteCard[] {
  const { success, transport_details, tracking_details: others } = reply;
  // The server may call it no success that somebody can only follow other routes.
  const assigned = success || others ? transport_details?.[0] : undefined;

  const trackParams = ({ id, vehicle_id, vehicle_stop_id, direction, url }: Vehicle) => ({
    transportId: assigned?.id,
    routeId: id,
    vehicleId: vehicle_id,
    stopId: vehicle_stop_id,
    direction,
    url: url || undefined,
  });
  const own = (direction: 'pickup' | 'drop'): RouteCard[] => {
    const route = assigned?.[`${direction}_route_details`];
    if (!route) return [];
    return [
      {
        titleKey: `transport.${direction}`,
        rows: [
          ['transport.name', route.name],
          ['transport.vehicle_no', route.vehicle_no],
          [`transport.${direction}_time`, route[`${direction}_time`]],
        ],
        trackParams: trackParams({ ...route, direction }),
      },
    ];
  };
  return [
    ...own('pickup'),
    ...own('drop'),
    ...(others ?? []).map((route): RouteCard => ({
      title: route.title,
      rows: [
        ['transport.vehicle_no', route.reg_number],
        ['transport.route_code', route.route_code],
      ],
      trackParams: trackParams(route),
    })),
  ];
}
