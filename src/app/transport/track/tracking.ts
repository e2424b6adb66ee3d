import type { ConfigType } from '../../core/dates/dates';
import { parseUrl } from '../../core/filters/parse-url';
import type { Id } from '../../core/models/model';

/** Which vehicle to follow, as the list of routes or a push names it. */
export interface TrackParams {
  /** Only who has a route of his own has one. */
  transportId?: Id;
  routeId?: Id;
  vehicleId?: Id;
  stopId?: Id;
  direction?: string;
  /** Where it can be followed, when that is known already. */
  url?: string;
}

export interface TrackingStatus {
  status?: string;
  url?: string;
  last_message?: string;
  last_message_time?: ConfigType;
}

/** Some servers put it all into a body within the body. */
export interface TrackingReply extends TrackingStatus {
  body?: TrackingStatus | null;
}

export const trackingStatus = ({ body, ...status }: TrackingReply): TrackingStatus => ({
  ...body,
  ...status,
});

/** The page on which the vehicle can be followed now; nothing when it can't. */
export function liveMap({ status, url }: TrackingStatus): string | undefined {
  const address = parseUrl(url ?? '');
  return status === 'trackable' && /^https?:$/.test(address?.protocol ?? '')
    ? address!.href
    : undefined;
}
