import type { Id } from '../../core/models/model';
import type { ValueRow } from '../../core/ui/value-rows';
import type { TrackParams } from '../track/tracking';

interface Vehicle {
  id: Id;
  vehicle_id: Id;
  vehicle_stop_id: Id;
  /** The address of the live map, if the server sends it with the list. */
  url?: string;
  direction?: string;
}

/** The user's own route. */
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

/** The content of a route's card. */
export interface RouteCard {
  /** The text key of the title. The user's own routes have it. */
  titleKey?: string;
  /** The server's title. All other routes have it. */
  title?: string;
  rows: ValueRow[];
  trackParams: TrackParams;
}

export function routeCards(reply: TransportReply): RouteCard[] {
  const { success, transport_details, tracking_details: others } = reply;
  // `success` may be false if the user can only follow other routes. The reply is valid all the same.
  const assigned = success || others ? transport_details?.[0] : undefined;

  const trackParams = ({ id, vehicle_id, vehicle_stop_id, direction, url }: Vehicle) => ({
    transportId: assigned?.id,
    routeId: id,
    vehicleId: vehicle_id,
    stopId: vehicle_stop_id,
    direction,
    url: url || undefined,
  });
  const ownCards = (direction: 'pickup' | 'drop'): RouteCard[] => {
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
    ...ownCards('pickup'),
    ...ownCards('drop'),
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
