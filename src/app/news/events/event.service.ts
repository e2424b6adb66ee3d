import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../../core/http/reply';
import { AppSettings } from '../../core/settings/app-settings';
import { EventTab } from './calendar';

/** A window of days; the reply tells which, even when nothing happens on them. */
export interface CalendarReply extends Reply {
  events?: object[] | null;
  start_date: string;
  last_date: string;
}

@Service()
export class EventService {
  private readonly http = inject(HttpClient);

  /** The days that end ("past") or begin ("future") with a date; without one, the server chooses them. */
  loadEvents(
    event_type: EventTab,
    window?: { search: 'past' | 'future'; date: string },
  ): Observable<CalendarReply> {
    return this.http.get<CalendarReply>(`${AppSettings.APP_API_URL}api/events`, {
      params: { event_type, ...window },
    });
  }
}
