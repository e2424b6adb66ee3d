import type { ConfigType } from '../../core/dates/dates';
import { parseUrl } from '../../core/filters/parse-url';
import type { Id } from '../../core/models/model';

/** The vehicle to follow, from the list of routes or from a push notification. */
export interface TrackParams {
  /** Undefined for users without a route of their own. */
  transportId?: Id;
  routeId?: Id;
  vehicleId?: Id;
  stopId?: Id;
  direction?: string;
  /** The address of the live map, if it is known already. */
  url?: string;
}

export interface TrackingStatus {
  status?: string;
  url?: string;
  last_message?: string;
  last_message_time?: ConfigType;
}

/** Some servers put the status into a nested `body`. */
export interface TrackingReply extends TrackingStatus {
  body?: TrackingStatus | null;
}

export const trackingStatus = ({ body, ...status }: TrackingReply): TrackingStatus => ({
  ...body,
  ...status,
});

/** The address of the live map. Undefined if the vehicle can't be followed now. */
export function liveMap({ status, url }: TrackingStatus): string | undefined {
  const address = parseUrl(url ?? '');
  return status === 'trackable' && /^https?:$/.test(address?.protocol ?? '')
    ? address!.href
    : undefined;
}
