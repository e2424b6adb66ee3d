import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { AppSettings } from '../core/settings/app-settings';
import type { TransportReply } from './transport/routes';
import type { TrackingReply, TrackParams } from './track/tracking';

/** The school's buses. The token tells the server which user's routes to send. */
@Service()
export class TransportService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/transports`;

  getTransportDetails(): Observable<TransportReply> {
    return this.http.get<TransportReply>(this.url);
  }

  /** Loads the address of the vehicle's live map, if there is one now. */
  fetchTrackingUrl(vehicle: TrackParams): Observable<TrackingReply> {
    const { transportId = 0, routeId, vehicleId, stopId, direction } = vehicle;
    return this.http.get<TrackingReply>(`${this.url}/${encodeURIComponent(transportId)}`, {
      // A push notification may lack some of them.
      params: {
        route_id: routeId ?? '',
        vehicle_id: vehicleId ?? '',
        vehicle_stop_id: stopId ?? '',
        direction: direction ?? '',
      },
    });
  }
}
