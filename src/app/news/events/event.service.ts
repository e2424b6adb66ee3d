import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../../core/http/reply';
import { AppSettings } from '../../core/settings/app-settings';
import { EventTab } from './calendar';

/** The events in a period. The reply contains the first and the last day of the period, even without events. */
export interface CalendarReply extends Reply {
  events?: object[] | null;
  start_date: string;
  last_date: string;
}

@Service()
export class EventService {
  private readonly http = inject(HttpClient);

  /** Loads some days up to a date ("past") or from a date on ("future"). Without a date, the server chooses them. */
  loadEvents(
    event_type: EventTab,
    period?: { search: 'past' | 'future'; date: string },
  ): Observable<CalendarReply> {
    return this.http.get<CalendarReply>(`${AppSettings.APP_API_URL}api/events`, {
      params: { event_type, ...period },
    });
  }
}
